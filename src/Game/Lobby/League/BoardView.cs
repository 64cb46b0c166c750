using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Lobby.League;

/// <summary>A league's season: the banner with what it is worth, and who stands where.</summary>
public sealed class BoardView : BasePanel
{
    /// <summary>Seconds until a board that was refused is asked for again.</summary>
    public const float Patience = 10;
    const int RowHeight = 105;
    const string Row = "RerodeviPrefab/ItemLeagueClan";

    public Label labelLeague = null!, labelRange = null!, labelTime = null!;
    public LeagueCloth banner = null!;
    public LeagueBadge badge = null!;
    public SeasonPrize prize = null!;
    public EventTrigger btnInfo = null!;
    public EntryList listRank = null!;

    public void Show(MasterControl mc, int level, bool isLegion)
    {
        banner.Show(level);
        badge.Show(level);
        prize.Show(level, isLegion);
        labelLeague.Text = GetArenaName(level);
        labelRange.Text = LeagueTable.Range(level, isLegion, Owner.clientConfig.arenaLevel);
        BtnBindChangeEvent(btnInfo, () => Explain(mc, isLegion));
        listRank.Show<Player>(Row, RowHeight, (row, captain) => row.Object.Get<BoardRow>()!.Show(captain, listRank.IndexOf(captain)));
        listRank.Show<ClanInfo>(Row, RowHeight, (row, legion) => row.Object.Get<BoardRow>()!.Show(legion, listRank.IndexOf(legion)));
    }

    static void Explain(MasterControl mc, bool isLegion) =>
        mc.Open<IntroducePop>("PopIntroduce")?.Show(mc, "Climb up in the League competitions for even bigger reward!", isLegion);

    public void Fill(List<Player>? captains) => Fill(captains, static captain => captain.id == Owner.id);
    public void Fill(List<ClanInfo>? legions) => Fill(legions, static legion => legion.id == Owner.clan);

    /// <summary>The own place stands in the middle of a long list.</summary>
    void Fill<T>(List<T>? places, Predicate<T> isOwn) where T : class
    {
        if (places == null) return;
        listRank.Fill(places);
        listRank.JumpTo(places.FindIndex(isOwn));
    }

    /// <summary>Says why no board came, and whether one may come later.</summary>
    public static bool CanAskAgain(string order, SceneObject notice)
    {
        var isClosed = HttpConnection.Instance.IsClosed(order);
        notice.Transform.Child<Label>("LabelDesc").SetText(isClosed ? FontDB.DIS_MODLE : "BOARD_REFUSED");
        return !isClosed;
    }

    /// <summary>Once a second.</summary>
    public void ShowTime(long end) => labelTime.Text = RerodeviValue.Until(end);
}
