namespace Tessarn.Harbour.Lobby;

/// <summary>What the harbour master puts up: the notices of the lobby and the gift codes.</summary>
public static class Notices
{
    static readonly Lazy<Board> board = new(static () => ResourceLoader.LoadConfig<Board>("notices"));

    public static IEnumerable<string> Ids => board.Value.notices.Keys;
    public static IReadOnlyDictionary<string, Gift> Gifts => board.Value.gifts;

    public static GetNoticeContent Read(Request r) => new()
    {
        notices = r.List<string>("noticeIds")
            .Where(board.Value.notices.ContainsKey)
            .Select(id => board.Value.notices[id])
            .Select(texts => texts.GetValueOrDefault(r.Text("language"), texts["en"]))
            .ToList(),
    };

    /// <summary>What every captain is told right after signing in; usually nothing.</summary>
    public static SystemNotice? AtLogin(string? language) =>
        board.Value.login is { Count: > 0 } texts ? texts.GetValueOrDefault(language ?? "en", texts["en"]) : null;

    public sealed class Board
    {
        /// <summary>By language.</summary>
        public Dictionary<string, SystemNotice> login = [];
        /// <summary>By id, then by language.</summary>
        public Dictionary<string, Dictionary<string, NoticeContent>> notices = [];
        public Dictionary<string, Gift> gifts = [];
    }

    public sealed class Gift
    {
        public int gold, gem;
        /// <summary>The quality of a chest; -1 for none.</summary>
        public int chest = -1;
        public bool gold_pass, diamond_pass;
        /// <summary>Days as a VIP.</summary>
        public int vip;
        /// <summary>How many players can take it; 0 for all.</summary>
        public int limit;
    }
}
