using Tessarn.Engine.Tweens;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

/// <summary>The hall tab: a column of five ways, and beside it the league, board or rooms that was chosen.</summary>
public sealed class HallPanel : BasePanel
{
    const float SlideTime = 0.3f, ColumnWidth = 400;

    public Transform itemLeft = null!, itemRight = null!;
    public PageTabs gridTitle = null!;
    public int menuIndex = -1;

    /// <summary>Wide windows have a longer way to go.</summary>
    Vector3 ContentAway => new(Stage.Display.Canvas.X, 0, 0);
    static readonly Vector3 columnAway = new(-ColumnWidth, 0, 0);

    public override void Init(MasterControl mc)
    {
        gridTitle.Show(FontDB.HALL_MENU, ForwardSelectMenu);
        (itemLeft.LocalPosition, itemRight.LocalPosition) = (columnAway, ContentAway);
        RefreshMenuMark();
        mc.around?.SwitchAnimMode(false);
        ForwardSelectMenu(GameCore.Instance.CheckInRoom() ? HallMenu.Rooms : HallMenu.MyLeague);
        TweenPosition.Begin(itemLeft.Object, SlideTime, Vector3.Zero, Easing.EaseIn);
        TweenPosition.Begin(itemRight.Object, SlideTime, Vector3.Zero, Easing.EaseIn);
    }

    public override void ForwardSelectMenu(int item)
    {
        menuIndex = item;
        gridTitle.Choose(item);
        ShowSelectContent();
    }

    /// <summary>Builds the chosen content anew.</summary>
    public void ShowSelectContent()
    {
        itemRight.DestroyChildren();
        switch (menuIndex)
        {
            case HallMenu.MyLeague or HallMenu.LegionLeague: Open("LeagueModule", itemRight)?.Show(masterControl, menuIndex); break;
            case HallMenu.TopPlayers or HallMenu.TopLegions: Open("RankModule", itemRight)?.Show(masterControl, menuIndex); break;
            case HallMenu.Rooms: ShowRooms(); break;
        }
    }

    void ShowRooms()
    {
        if (!Owner.deniedRoom && Owner.CheckRoomHasOpen())
        {
            Open("RoomModule", itemRight)?.Show(masterControl);
            return;
        }
        var notice = Open<LockPanel>("PanelLock", itemRight);
        if (Owner.deniedRoom) notice?.ShowCloseRoom();
        else notice?.ShowLockRoom();
    }

    public override void RefreshMenuMark() => gridTitle.Mark(page => page switch
    {
        HallMenu.MyLeague => masterControl.HasLeagueNews(isLegion: false),
        HallMenu.LegionLeague => masterControl.HasLeagueNews(isLegion: true),
        _ => false,
    });

    public override void ShowCountDown()
    {
        if (News.Hall.hasJoinOrLeaveLegion)
        {
            News.Hall.hasJoinOrLeaveLegion = false;
            if (menuIndex != HallMenu.Rooms) ForwardSelectMenu(menuIndex);
            masterControl.UpdateLegionLeagueData();
        }
        if (!News.Hall.leagueMarkHasRefresh) return;
        News.Hall.leagueMarkHasRefresh = false;
        RefreshMenuMark();
        masterControl.bottomMenu!.RefreshTip(MasterControl.HALL_PANEL);
    }

    public override void HideSelf()
    {
        masterControl.around?.SwitchAnimMode(true);
        TweenPosition.Begin(itemLeft.Object, SlideTime, columnAway, Easing.EaseOut);
        TweenPosition.Begin(itemRight.Object, SlideTime, ContentAway, Easing.EaseOut).OnFinished = Object.Destroy;
    }
}
