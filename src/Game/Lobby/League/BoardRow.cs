using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.League;

/// <summary>One place of a board: a captain or a legion. A press opens who stands there.</summary>
public sealed class BoardRow : BasePanel
{
    const string CELL_SELECT = "Memboxself_n", CELL_NORMAL = "Membox_n";
    static readonly Color quiet = new(145 / 255f, 222 / 255f, 217 / 255f);

    public Label labelRank = null!, labelName = null!, labelClan = null!, labelScore = null!;
    public Sprite spriteMedal = null!, spriteRegion = null!;
    public RankChange change = null!;

    /// <param name="index">The place, counted from 0.</param>
    public void Show(Player captain, int index)
    {
        var isOwn = captain.id == Owner.id;
        ShowPlace(index, captain.lastRank, isOwn);
        var isAlone = string.IsNullOrEmpty(captain.clan) || string.IsNullOrEmpty(captain.clanName);
        ShowNC(labelClan.Transform, labelName.Transform, Clean(captain.clanName), isAlone);
        Show(captain.name, captain.region, captain.score, captain.won, isOwn);
        if (FindChild(Transform, "SpriteArena") is { } badge) SetArenaImage(badge, captain.arena);
        Bind(ClanWindowType.Player, captain.id);
    }

    public void Show(ClanInfo legion, int index)
    {
        var isOwn = legion.id == Owner.clan;
        ShowPlace(index, legion.lastRank, isOwn);
        ShowNC(labelClan.Transform, labelName.Transform, Members(legion.members), false);
        Show(legion.name, legion.region, legion.score, legion.won, isOwn);
        if (FindChild(Transform, "SpriteArena") is { } badge) badge.Object.Active = false;
        Bind(ClanWindowType.Clan, legion.id);
    }

    public static string Members(int count) => $"{TextTool.Instance.LanguageForUI("Members")} {Digits(count)}/{Digits(Rules.ClanCapacity)}";
    public static string Clean(string? name) => TextTool.Instance.Filter(name, out _);

    void Show(string name, string region, int score, int won, bool isOwn)
    {
        labelName.Text = Clean(name);
        labelName.Color = isOwn ? SideColors.Self : Color.White;
        spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", region);
        labelScore.Text = Digits(score);
        if (FindChild(Transform, "LabelWins") is { } wins) wins.Object.Get<Label>()!.Text = Digits(won);
    }

    void ShowPlace(int index, int lastRank, bool isOwn)
    {
        Object.Get<Sprite>()!.SpriteName = isOwn ? CELL_SELECT : CELL_NORMAL;
        var hasMedal = index < LeagueModule.R_NAME.Count;
        spriteMedal.SpriteName = hasMedal ? LeagueModule.R_NAME[index] : "";
        labelRank.Text = Digits(index + 1);
        labelRank.Color = hasMedal ? Color.White : isOwn ? SideColors.Self : quiet;
        change.Show(index, lastRank);
    }

    void Bind(ClanWindowType window, string id) =>
        BtnBindChangeEvent(EventTrigger.Get(Object), () => ClanWindowMag.inst?.OpenWindow(window, id));
}

/// <summary>How many places somebody has climbed or lost.</summary>
public sealed class RankChange : Component
{
    const string RANK_UP = "LeagueUp", RANK_DRAW = "LeagueDraw", RANK_DOWN = "LeagueDown";
    /// <summary>The arrow makes room for its figure.</summary>
    const float Raised = 20;

    public Sprite spriteChange = null!;
    public Label labelChange = null!;

    /// <param name="lastRank">-1 for who is new on the list.</param>
    public void Show(int rank, int lastRank)
    {
        var isSame = lastRank == rank || lastRank == -1;
        var hasFallen = rank > lastRank;
        spriteChange.SpriteName = isSame ? RANK_DRAW : hasFallen ? RANK_DOWN : RANK_UP;
        spriteChange.Transform.LocalPosition = new(0, isSame ? 0 : Raised, 0);
        labelChange.Text = isSame ? "" : BasePanel.Digits(Math.Abs(rank - lastRank));
        labelChange.Color = Color.FromRgb(hasFallen ? 0xFD5151u : 0x00EF5Bu);
    }
}
