using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.League;

/// <summary>
/// The player's league, or the legion's: the season's board, unless there is news first. A reward waits, the league has changed,
/// there is none yet, or no legion.
/// </summary>
public sealed class LeagueModule : BasePop
{
    /// <summary>What the first three places lie on.</summary>
    public static readonly IReadOnlyList<string> R_NAME = ["MemFirst", "MemSecond", "MemThird"];

    public int selectIndex;
    /// <summary>
    /// When the season of the board on screen ends; 0 without one.
    /// The lobby's root watches the class-wide times and may take them back first.
    /// </summary>
    long endTime;
    SceneObject? view;

    static TessarnFileMgr Files => TessarnFileMgr.Instance;
    bool IsLegion => selectIndex == HallMenu.LegionLeague;

    public override void Show(MasterControl mc, int whichMenu)
    {
        selectIndex = whichMenu;
        HttpConnection.Instance.RequestFinished += StopWaiting;
        ShowSelectContent();
        Run(ShowLeagueCountDown());
    }

    protected override void Destroyed() => HttpConnection.Instance.RequestFinished -= StopWaiting;

    public void ShowSelectContent()
    {
        endTime = 0;
        if (IsLegion) RefreshLegionLeague();
        else RefreshMyLeague();
    }

    void RefreshMyLeague()
    {
        News.League.my_end_time = 0;
        ShowView("ItemLoadingLine");
        RerodeviIO.GetLeagueData(HandleMyLeagueData, Owner.id);
    }

    void RefreshLegionLeague()
    {
        News.League.legion_end_time = 0;
        if (!Owner.HasLegion())
        {
            ShowItemNoLegion();
            return;
        }
        ShowView("ItemLoadingLine");
        RerodeviIO.GetClanLeagueData(HandleClanLeagueData, Owner.id);
    }

    /// <summary>Whatever became of the request, nothing turns for ever. A board that has come takes the line's place at once.</summary>
    void StopWaiting(string order)
    {
        if (order != (IsLegion ? GameOrders.GetClanLeagueData : GameOrders.GetLeagueData) || view.OrNull()?.Get<LoadingPan>() == null) return;
        var refused = ShowView("ItemNoBoard");
        if (BoardView.CanAskAgain(order, refused)) Restart(TryAgain(refused), nameof(TryAgain));
    }

    IEnumerator<Wait> TryAgain(SceneObject refused)
    {
        yield return Wait.Seconds(BoardView.Patience);
        if (refused.IsAlive()) ShowSelectContent();
    }

    void HandleMyLeagueData(LeaguePlayers reply)
    {
        if (!reply.success || !this.IsAlive()) return;
        // A season may have ended, or a battle that the player had quit.
        Owner.UpdateLeagueDataInfo(reply);
        masterControl.topInfo!.RefreshArenaByLeague(reply.score, reply.arena);
        News.League.my_end_time = reply.ResultTime();
        if (!HasNews(reply, Files.LoadLeagueLv(), Files.SaveLeagueLv)) ShowBoard(reply).Fill(reply.players);
    }

    void HandleClanLeagueData(LeagueClans reply)
    {
        if (!this.IsAlive()) return;
        if (!reply.success)
        {
            ShowItemNoLegion();
            return;
        }
        News.League.legion_end_time = reply.ResultTime();
        if (!HasNews(reply, Files.LoadClanLeagueLv(), Files.SaveClanLeagueLv)) ShowBoard(reply).Fill(reply.clans);
    }

    /// <summary>Shows what comes before the board, if anything does.</summary>
    /// <param name="seen">The league that the player saw last.</param>
    bool HasNews(LeagueBoard board, int seen, Action<int> saveSeen)
    {
        if (board.leagueChest > 0)
        {
            SaveMark(true);
            saveSeen(0);
            ShowChestOpenPanel(board.leagueChest);
        }
        else if (board.llvl <= 0)
        {
            saveSeen(0);
            ShowIntroPanel();
        }
        else if (board.llvl != seen)
        {
            saveSeen(board.llvl);
            ShowRankUpPanel(board.llvl, seen);
        }
        else return false;
        return true;
    }

    void SaveMark(bool hasNews)
    {
        if (IsLegion) Files.SaveLegionLeagueRefresh(hasNews);
        else Files.SaveMyLeagueRefresh(hasNews);
    }

    /// <summary>One view takes the other's place.</summary>
    SceneObject ShowView(string template)
    {
        Transform.DestroyChildren();
        return view = masterControl.Create(template, Transform)!;
    }

    void ShowItemNoLegion()
    {
        var at = ShowView("ItemNoLegion").Transform;
        at.Child<LeagueCloth>("Ground").Show(0);
        BtnBindChangeEvent(at.Child<EventTrigger>("BtnOk"), () =>
        {
            Object.Destroy();
            masterControl.bottomMenu!.ForwardMenu(MasterControl.LEGION_PANEL);
        });
    }

    void ShowIntroPanel()
    {
        var at = ShowView("ItemIntroduce").Transform;
        at.Child<LeagueCloth>("Ground").Show(0);
        at.Child<Label>("LabelUnlock").SetText(IsLegion
            ? "Complete a multiplayer battle to enter legion league"
            : "Complete any multiplayer battle to unlock League");
        at.Child<Label>("LabelDetermines").SetText(IsLegion
            ? "The number of trophies your legion get after the multiplayer battle determines your legion league level"
            : "The amount of trophies credited after the multiplayer battle determines your League level");
        at.Child<Label>("LabelLasts").SetText(IsLegion ? "Each legion league season lasts for one month" : "Each league season lasts for one week");
        at.Child<Label>("LabelLR").SetText(IsLegion ? "Legion League levels" : "League levels");
        at.Child<DivisionTable>("Divisions").Show(IsLegion);
    }

    void ShowRankUpPanel(int curLvl, int lastLvl)
    {
        SaveMark(false);
        ShowView("ItemRankUp").Get<RankUpView>()!.Show(curLvl, lastLvl, IsLegion, ShowSelectContent);
    }

    void ShowChestOpenPanel(int level)
    {
        var chest = ShowView("ItemChestOpen").Get<SeasonChest>()!;
        var league = IsLegion ? LeagueType.Clan : LeagueType.Player;
        chest.Show(level, IsLegion, () => RerodeviIO.GetLeagueReward(reply => Claimed(reply, chest), Owner.id, league));
    }

    void Claimed(LeagueReward reply, SeasonChest chest)
    {
        if (!reply.success) return;
        Owner.UpdateLeagueRewardInfo(reply);
        SaveMark(false);
        if (chest.IsAlive())
        {
            var (bar, prize) = (masterControl.topInfo!, chest.prize.spriteIcon.Transform.Position);
            bar.RefreshGold([IsLegion ? prize : chest.spriteGold.Transform.Position]);
            if (!IsLegion) bar.RefreshGem([prize]);
        }
        if (this.IsAlive()) ShowSelectContent();
    }

    BoardView ShowBoard(LeagueBoard board)
    {
        endTime = board.ResultTime();
        var shown = ShowView("ItemBoard").Get<BoardView>()!;
        shown.Show(masterControl, board.llvl, IsLegion);
        shown.ShowTime(endTime);
        return shown;
    }

    IEnumerator<Wait> ShowLeagueCountDown()
    {
        for (; ; )
        {
            yield return Wait.Seconds(1);
            if (endTime <= 0) continue;
            if (GameTime.getTime() < endTime) view.OrNull()?.Get<BoardView>()?.ShowTime(endTime);
            else ShowSelectContent();
        }
    }
}
