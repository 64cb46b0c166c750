/*
 * Lists recorded battles fetched in pages and starts the replay of a chosen one. ShowRecordContent
 * empties the list and asks for page 0; Loaded checks the answer, appends it and moves pageIndex
 * on; drawing the last row asks for the next page through LoadMore. The pages must share one
 * listVersion, or loading starts over. Watch saves the battle's id, which is how a row knows that
 * it has been watched.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Home;

/// <summary>Lists recorded battles, page by page, and plays one. Who won is told only of those that the player has watched.</summary>
public sealed class BattleRecordPop : BasePop
{
    /// <summary>
    /// The limit is for the remembered ids of watched battles, not for the rows of the list.
    /// </summary>
    const int SHOW_ITEM_LIMIT = 100, RowHeight = 392;

    public EventTrigger btnDisable = null!, btnClose = null!;
    public Label labelTitle = null!, labelEmpty = null!;
    public EntryList wrapRecord = null!;
    /// <summary>In place of the list until it has come, and at its end while more of it is on its way.</summary>
    public SceneObject firstLoading = null!, itemLoading = null!;
    /// <summary>
    /// The page to ask for next; it moves on when a page has been accepted.
    /// </summary>
    public int pageIndex;
    public string listVersion = "";
    public bool canLoadNextPage;
    public List<string> viewRecord = [];

    static bool isLoading => HttpConnection.Instance.IsOnItsWay(GameOrders.ListReplays);

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        viewRecord = TessarnFileMgr.Instance.LoadViewRecord();
        wrapRecord.Show<Replay>("RerodeviPrefab/ItemRecord", RowHeight, ShowRecord);
        labelTitle.SetText("REPLAY_TITLE");
        labelEmpty.Object.Active = firstLoading.Active = itemLoading.Active = false;
        WidgetBindHideSelf(btnDisable, Object);
        BtnBindChangeEvent(btnClose, new Color(0.5f, 0.5f, 0.5f), Object.Destroy);
        HttpConnection.Instance.RequestFinished += Unmask;
        if (Owner.deniedReplay) Say("This function is closed!");
        else ShowRecordContent();
        PopAnimation();
    }

    /// <summary>
    /// Must match the subscription in Show. The handler is static, so without this each opening
    /// would leave one more of them on the connection.
    /// </summary>
    protected override void Destroyed() => HttpConnection.Instance.RequestFinished -= Unmask;

    void Say(string text)
    {
        labelEmpty.Object.Active = true;
        labelEmpty.SetText(text);
    }

    /// <summary>Empties the list and loads it from its first page.</summary>
    public void ShowRecordContent()
    {
        (pageIndex, canLoadNextPage) = (0, false);
        wrapRecord.Clear();
        wrapRecord.ResetToTop();
        LoadPage(firstLoading);
    }

    void LoadPage(SceneObject sign)
    {
        sign.Active = true;
        RerodeviIO.GetListReplaysMsg(Loaded, Owner.id, pageIndex);
    }

    /// <summary>
    /// Takes down the mask that Watch puts up. Other orders, such as the list's own pages, finish
    /// without touching it.
    /// </summary>
    static void Unmask(string order) { if (order == GameOrders.GetReplayContent) TipTools.CloseMaskLoading(); }

    void Loaded(ListReplaysRes reply)
    {
        // The popup may have been closed while the answer was on its way. After a failed answer
        // pageIndex stays, so the same page is still the next one.
        if (!this.IsAlive() || !reply.success) return;
        if (pageIndex == 0) listVersion = reply.listVersion ?? "";
        // A wrong page number starts over at once; the version is compared from the second page
        // on, since page 0 has just set it. If page 0 came with version a and page 1 with b, the
        // list is reloaded.
        if (reply.pageIdx != pageIndex || reply.listVersion != listVersion && pageIndex > 0)
        {
            // The list has changed on the server meanwhile.
            ShowRecordContent();
            return;
        }
        pageIndex++;
        var replays = reply.replays ?? [];
        // A full page hints at more: with a size of 20, 20 battles allow another request and 13
        // end the list. If the total is an exact multiple, one empty page follows and ends it.
        canLoadNextPage = replays.Count == reply.pageSize;
        wrapRecord.Append(replays);
        if (wrapRecord.boxes.Count == 0) Say("REPLAY_NONE");
    }

    void ShowRecord(Transform row, Replay battle)
    {
        row.Object.Get<RecordBox>()!.Show(battle, viewRecord.Contains(battle.battleId), () => Watch(battle.battleId));
        // Drawing the row of the last entry means that the player has scrolled to the end.
        if (battle == wrapRecord.boxes[^1].baseMsg) LoadMore();
    }

    /// <summary>The last battle has come into view.</summary>
    void LoadMore()
    {
        // The last row can be drawn again while a page is loading; the check keeps that page from
        // being requested twice.
        if (canLoadNextPage && !isLoading) LoadPage(itemLoading);
    }

    void Watch(string battleId)
    {
        TipTools.ShowMaskLoading();
        RerodeviIO.GetReplayContentMsg(reply =>
        {
            if (!reply.success) return;
            if (!viewRecord.Contains(battleId))
            {
                // Ids are added at the end, so the first is the oldest. With 100 stored, it makes
                // room and the list stays at 100.
                if (viewRecord.Count >= SHOW_ITEM_LIMIT) viewRecord.RemoveAt(0);
                viewRecord.Add(battleId);
                TessarnFileMgr.Instance.SaveViewRecord(viewRecord);
            }
            // Welcome reads this flag and opens the battle record again.
            News.Home.continueShowRecord = true;
            GameCore.Instance.ToReplay(reply.replayContent!);
        }, Owner.id, battleId);
    }
}
