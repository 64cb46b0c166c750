using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.League;

/// <summary>The best captains or legions, of the player's region or the whole world, page by page; beside them the own place.</summary>
public sealed class RankModule : BasePop
{
    const int RANK_SUM_LIMIT = 200, RowHeight = 105;
    const string RANK_GLOBAL = "GLOBAL", RANK_LOCAL = "LOCAL";

    public TwoWaySwitch btnGL = null!;
    public OwnRank selfRank = null!;
    public EntryList wrapRank = null!;
    public SceneObject itemLoading = null!, itemNoBoard = null!, plate = null!;
    public int selectIndex, pageIndex;
    public string area = RANK_LOCAL, listVersion = "";
    /// <summary>The last page was full: there may be another.</summary>
    public bool canLoadNextPage;
    /// <summary>The first page is on its way, or a further one.</summary>
    public bool isInitLoading, isNextPageLoading;
    int lastRequest;

    bool IsPlayers => selectIndex == HallMenu.TopPlayers;
    /// <summary>Without a board nothing stands beside it.</summary>
    bool IsRefused { get => itemNoBoard.Active; set => (itemNoBoard.Active, plate.Active) = (value, !value); }

    public override void Show(MasterControl mc, int whichMenu)
    {
        selectIndex = whichMenu;
        wrapRank.Show<Player>("RerodeviPrefab/ItemRank", RowHeight,
            (row, captain) => Fill(wrapRank.IndexOf(captain), index => row.Object.Get<BoardRow>()!.Show(captain, index)));
        wrapRank.Show<ClanInfo>("RerodeviPrefab/ItemRank", RowHeight,
            (row, legion) => Fill(wrapRank.IndexOf(legion), index => row.Object.Get<BoardRow>()!.Show(legion, index)));
        btnGL.Show(() => area == RANK_LOCAL, isLocal =>
        {
            area = isLocal ? RANK_LOCAL : RANK_GLOBAL;
            ShowSelectContent();
        });
        HttpConnection.Instance.RequestFinished += StopWaiting;
        ShowSelectContent();
    }

    protected override void Destroyed() => HttpConnection.Instance.RequestFinished -= StopWaiting;

    /// <summary>Begins with the first page.</summary>
    public void ShowSelectContent()
    {
        (pageIndex, canLoadNextPage, isNextPageLoading) = (0, false, false);
        wrapRank.Clear();
        wrapRank.ResetToTop();
        selfRank.Object.Active = IsRefused = false;
        isInitLoading = itemLoading.Active = true;
        LoadPage();
    }

    void LoadPage()
    {
        var request = ++lastRequest;
        if (IsPlayers) RerodeviIO.ListTopPlayerMsg(reply => Loaded<Player>(request, reply, reply.players, Owner.score), Owner.id, area, pageIndex);
        else RerodeviIO.ListTopClanMsg(reply => Loaded<ClanInfo>(request, reply, reply.clans, reply.score, reply.members), Owner.id, area, pageIndex);
    }

    /// <summary>However a page's request ended, the next one can be asked for.</summary>
    void StopWaiting(string order)
    {
        if (order != (IsPlayers ? GameOrders.ListTopPlayer : GameOrders.ListTopClan)) return;
        isNextPageLoading = itemLoading.Active = false;
        // Until a page has come, and that is read next.
        IsRefused = isInitLoading;
        if (BoardView.CanAskAgain(order, itemNoBoard)) Restart(TryAgain(), nameof(TryAgain));
    }

    IEnumerator<Wait> TryAgain()
    {
        yield return Wait.Seconds(BoardView.Patience);
        if (IsRefused) ShowSelectContent();
    }

    void Loaded<T>(int request, TopList reply, List<string>? rows, int ownScore, int members = 0)
    {
        if (!this.IsAlive()) return;
        if (request != lastRequest)
        {
            // The switch was pressed meanwhile: the other list is still on its way.
            itemLoading.Active = isInitLoading;
            IsRefused = false;
            return;
        }
        if (!reply.success) return;
        IsRefused = false;
        if (reply.pageIdx != pageIndex || !isInitLoading && reply.listVersion != listVersion)
        {
            // The ranking has changed on the server; two of them must not be mixed.
            ShowSelectContent();
            return;
        }
        if (isInitLoading)
        {
            listVersion = reply.listVersion ?? "";
            selfRank.Object.Active = IsPlayers || Owner.HasLegion();
            if (selfRank.Object.Active) selfRank.Show(reply, IsPlayers, ownScore, members);
        }
        isInitLoading = false;
        pageIndex++;
        canLoadNextPage = rows?.Count == reply.pageSize;
        wrapRank.Append((rows ?? []).Select(static row => (object)JSON.Load(row).Make<T>()!));
    }

    /// <summary>The last row in view asks for more.</summary>
    void Fill(int index, Action<int> show)
    {
        show(index);
        if (!canLoadNextPage || index + 1 < wrapRank.boxes.Count || isNextPageLoading || isInitLoading) return;
        isNextPageLoading = true;
        LoadPage();
    }

    /// <summary>The place as it is told; who stands far down isn't counted.</summary>
    public static string PlaceText(int rank) => rank is < 0 or >= RANK_SUM_LIMIT ? Digits(RANK_SUM_LIMIT) + "+" : Digits(rank + 1);
}

/// <summary>The own place beside a list of the best, in its laurel.</summary>
public sealed class OwnRank : Component
{
    public Label labelRank = null!, labelName = null!, labelClan = null!, labelScore = null!;
    public RankChange change = null!;
    public Widget laurel = null!;
    public Sprite spriteRegion = null!, spriteArena = null!;

    public void Show(TopList list, bool isPlayer, int score, int members)
    {
        var me = Flow.GameCore.Instance.pd!;
        labelRank.Text = RankModule.PlaceText(list.rank);
        laurel.Color = Color.Palette[labelRank.Text.EndsWith('+') ? "ice" : "amber"];
        change.Show(list.rank, list.lastRank);
        spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", list.region ?? "");
        labelName.Text = BoardRow.Clean(isPlayer ? me.name : me.clanName);
        var above = isPlayer ? BoardRow.Clean(me.clanName) : BoardRow.Members(members);
        Ui.BasePanel.ShowNC(labelClan.Transform, labelName.Transform, above, isPlayer && !me.HasLegion());
        spriteArena.Object.Active = isPlayer;
        Ui.BasePanel.SetArenaImage(spriteArena.Transform, me.arena);
        labelScore.Text = Ui.BasePanel.Digits(score);
    }
}
