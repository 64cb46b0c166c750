using Tessarn.Harbour.Store;

namespace Tessarn.Harbour.Lobby;

/// <summary>What the server keeps of a player: the part that the game sees, and what stays here.</summary>
public sealed class Account : IRecord
{
    public Player player = new();
    /// <summary>The sign-in identities that lead here, by their kind. Several devices may share an account.</summary>
    public Dictionary<string, List<string>> gameIds = [];
    public bool isComputer, isDeleted;
    public BlockedInfo? blocked;
    /// <summary>Null until the player has shown an identity.</summary>
    public Certificate? certificate;
    /// <summary>The result of the last battle, until the next one begins.</summary>
    public LastBattle? lastBattle;
    /// <summary>Chests won in battle so far; they come in a fixed cycle.</summary>
    public int chestsWon;
    public List<Mail> mails = [];
    public int mailCount;
    /// <summary>The day, counted from 1970, of the last gift from a neighbour.</summary>
    public long giftDay;
    public List<SpanInfo> ignored = [];
    public List<string> usedGiftCodes = [];
    public LinkCode? link;
    public LeagueSeason league = new();
    public List<Replay> replays = [];
    public int kicksToday;
    /// <summary>When the present day began for a player who was in the lobby; 0 after a login, which brings its offers along.</summary>
    public long dayTurned;
    /// <summary>The end of the clan season whose chest was taken last.</summary>
    public long clanChestTaken;
    /// <summary>Clans that refused this player, and until when.</summary>
    public Dictionary<string, long> refusedBy = [];

    public string Id => player.id;

    public bool Ignores(string player) => ignored.Exists(i => i.id == player);

    public bool IsVip(long now) => player.extData.vip is { } vip && vip.expire_ts > now;
}

public class LastBattle
{
    /// <summary>A <see cref="Shared.Protocol.Records.GAME_RESULT"/>.</summary>
    public int win;
    public int trophies, kill, shipId, shipLevel, mode, map, team;
    public bool mvp, isCustom, paid;
    public float mvpScore;
    public int seconds;
}

public class Mail
{
    public string mailId = "", category = "";
    /// <summary>A <see cref="LegionNotice"/> or a <see cref="DonateNotice"/> as JSON.</summary>
    public string content = "";
}

public class LinkCode
{
    public string code = "";
    public long until;
}

public class LeagueSeason
{
    /// <summary>0 until the first battle against others.</summary>
    public int level;
    public long endTime;
    public int wins;
    public int lastRank = -1;
    /// <summary>The level whose reward waits; 0 for none.</summary>
    public int chest;
}
