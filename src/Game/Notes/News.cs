namespace Tessarn.Game.Notes;

/// <summary>
/// What battles, pushes, replies and screens leave for screens that look later: model → news ← screen. Nobody writes into a
/// screen of another room. Whoever changes something raises its flag, and the screen that shows it lowers the flag when it has
/// drawn that; the lobby has them look once a second. Without the flag only a screen that is open already stays as it was.
/// </summary>
public sealed class News : KVSingleton<News>
{
    readonly HomeNews home = new();
    readonly BarNews bars = new();
    readonly HallNews hall = new();
    readonly ShipNews ships = new();
    readonly CrewNews crews = new();
    readonly ShopNews shop = new();
    readonly LeagueNews league = new();
    readonly TaskNews tasks = new();
    readonly MailNews mail = new();
    readonly RoomNews room = new();
    readonly ChallengeNews challenge = new();
    readonly ClanNews clan = new();

    public static HomeNews Home => Instance.home;
    public static BarNews Bars => Instance.bars;
    public static HallNews Hall => Instance.hall;
    public static ShipNews Ships => Instance.ships;
    public static CrewNews Crews => Instance.crews;
    public static ShopNews Shop => Instance.shop;
    public static LeagueNews League => Instance.league;
    public static TaskNews Tasks => Instance.tasks;
    public static MailNews Mail => Instance.mail;
    public static RoomNews Room => Instance.room;
    public static ChallengeNews Challenge => Instance.challenge;
    public static ClanNews Clan => Instance.clan;

    /// <summary>A login begins without any.</summary>
    public static void Begin() => Renew();
}
