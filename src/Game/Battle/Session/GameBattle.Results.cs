using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>The end: the picture stands, the banner, the winners, what was earned, the table.</summary>
partial class GameBattle
{
    /// <summary>In seconds, how long the picture stands, and then the banner.</summary>
    public const float FreezeTime = 3, BannerTime = 4;
    /// <summary>So long after the last frame the mode's panel tells the final state.</summary>
    const float FinalPanelTime = 1.1f;
    /// <summary>A server that never tells the result is not waited for longer than this.</summary>
    const float LongestWait = 15;

    /// <summary>The result as the server told it, maybe before the last frame was played.</summary>
    PB_TN_SC_GameOver? tmpOverData;
    RefreshInfoRes? result;
    float overCount, waited;

    /// <summary>The result, from the moment the battle has ended with it.</summary>
    public PB_TN_SC_GameOver? overData { get; private set; }
    public List<ResultData>? BattleResData { get; private set; }

    /// <summary>Both clocks have reached the last frame.</summary>
    protected void SetGameIsOver()
    {
        if (!isStart)
        {
            ErrorDailog(FontDB.BATTLE_IS_OVER);
            return;
        }
        TakeResult();
        state = BattleState.TO_OVER;
        overCount = 0;
        camFllow.SetBlurFx(true);
        camFllow.SetGameOver();
        batUI.ShowGameOverState();
        viWorld.StopWarnings();
        viWorld.SetGamelOver();
        remoteWorld!.selfShip.viewObj?.SetShipUI(false);
    }

    /// <summary>The server's result may come a moment after the last frame.</summary>
    void TakeResult()
    {
        if (tmpOverData == null) return;
        if (ShowFps.GetAvgFps() is > 0 and var fps) TessarnFileMgr.Instance.SaveAvgFps(fps);
        overData = tmpOverData;
        BattleResData = FillResultData();
    }

    void UpdateToOver()
    {
        camFllow.UpdateCameraGray(false);
        viWorld.ClearEffects();
        if (overData == null) TakeResult();
        if (overData is not { } over)
        {
            if ((waited += DeltaTime) >= LongestWait) GiveUpWaiting();
            return;
        }
        overCount += DeltaTime;
        if (overCount >= FreezeTime)
        {
            EndFreeze(over);
            return;
        }
        FollowWorld(remoteWorld!);
        if (overCount >= FinalPanelTime) batUI.UpdateModePanel(mode, over);
    }

    protected virtual void GiveUpWaiting()
    {
        state = BattleState.FREE;
        GameCore.Instance.ToRerOdevi();
    }

    /// <summary>The banner comes up, and the lobby is asked what the battle was worth.</summary>
    protected virtual void EndFreeze(PB_TN_SC_GameOver over)
    {
        CloseBattleView();
        var (self, enemy) = InViewersOrder((int)over.team1_score, (int)over.team2_score);
        batUI.ShowGameOverUI(self, enemy);
        AskForResult(reply => result = reply);
        state = BattleState.READY_OVER;
        overCount = 0;
    }

    protected void CloseBattleView()
    {
        remoteWorld!.selfShip.viewObj?.SetShipUI(false);
        batUI.DisUI();
        batUI.CloseGameOverState();
        viWorld.StopWarnings();
    }

    protected virtual void AskForResult(Action<RefreshInfoRes> reply) => RerodeviIO.GetBattleResultMsg(reply, pid, false);

    void UpdateReadyOver()
    {
        camFllow.UpdateCameraGray(false);
        overCount += DeltaTime;
        if (overCount < BannerTime)
        {
            FollowWorld(remoteWorld!);
            return;
        }
        batUI.CloseGameOverUI();
        state = BattleState.GAME_OVER;
    }

    /// <summary>The winners line up, the best of them first. A draw is won by the viewer's team.</summary>
    protected virtual void StartGameOverStage()
    {
        if (Player is not { IsTrained: true })
        {
            ShowOverResult();
            return;
        }
        var table = Table();
        var winners = table.SelfScore < table.EnemyScore ? table.Enemy : table.Self;
        var best = winners.OrderByDescending(static row => row.isMvp).ThenByDescending(static row => row.GetMvpScore());
        batUI.StartGameOverStage([.. best.Select(static row => row.pShip)], winners.FindLast(static row => row.isMvp), ClearSea, ShowOverResult);
    }

    void ClearSea()
    {
        foreach (var ship in remoteWorld!.ships)
        {
            ship.viewObj?.SetShipUI(false);
            ship.viewObj?.Hide();
        }
        viWorld.ClearEffects();
        camFllow.ActiveCamera(false);
    }

    void ShowOverResult()
    {
        pc.pause = true;
        UpdateBatUI();
        // After the first battle the table is spared. The reward makes it the first, so this is settled before it.
        Action close = Player is { IsNewcomer: true } ? LeaveTraining : () => ShowResult(true);
        if (result is { success: true, empty: false } earned)
        {
            if (!earned.isCustom)
            {
                batUI.ShowReward(earned, close);
                return;
            }
            Player?.UpdateRoomBattleData(earned);
        }
        close();
    }

    void LeaveTraining()
    {
        if (result is { success: true, empty: false }) GameCore.Instance.ToRerOdevi();
        else GameCore.Instance.ReStart();
    }

    /// <summary>The table of all players: the final one, or while the battle runs the one of this moment.</summary>
    public void ShowResult(bool isFinal) => batUI.ShowResult(Table(), isFinal, result);

    /// <summary>Once the result is known its rows stay, with all that was liked since. Until then they are made anew.</summary>
    protected ResultTable Table()
    {
        if (overData == null || BattleResData == null) BattleResData = FillResultData();
        var own = BattleResData.FindAll(static row => row.team == selfTeamId);
        var others = BattleResData.FindAll(static row => row.team != selfTeamId);
        var (self, enemy) = InViewersOrder((int)(overData?.team1_score ?? 0), (int)(overData?.team2_score ?? 0));
        return new(own, others, self, enemy, Math.Max(remoteWorld!.frame, 0) / GameConfig.PHYSIC_FRAME);
    }

    /// <summary>Whose battle this is to the viewer.</summary>
    protected virtual uint ViewedId => remoteWorld!.selfShip.id;

    List<ResultData> FillResultData()
    {
        long winner = overData is { winner_mvpSpecified: true } won ? won.winner_mvp : -1;
        long loser = overData is { loser_mvpSpecified: true } lost ? lost.loser_mvp : -1;
        return [.. remoteWorld!.ships.Select(RowOf)];

        ResultData RowOf(PhysicsShipObj ship)
        {
            var score = overData?.player_scores.Find(score => score.player_id == ship.id);
            return new(ship, winner, loser, score, mode, map.name) { isSelf = ship.id == ViewedId };
        }
    }

    public ResultData? GetResultById(uint id) => BattleResData?.Find(row => row.GetId() == id);

    public void UpdateLikes(PB_TN_PlayerLike like)
    {
        if (GetResultById(like.player_id) is not { } giver || GetResultById(like.dst_player_id) is not { } liked) return;
        giver.AddToLike(like.dst_player_id);
        liked.AddByLike(like.player_id);
    }
}
