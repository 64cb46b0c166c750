using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>What the HUD shows ten times a second. Teams are in the viewer's order.</summary>
public readonly record struct BattleFigures(int Reborn, int CaptainLevel, int Kills, int Deaths, int Assists, int SelfTeamKills, int EnemyTeamKills);

/// <summary>The rows of a battle's players, the viewer's team first.</summary>
public sealed record ResultTable(List<ResultData> Self, List<ResultData> Enemy, int SelfScore, int EnemyScore, int Seconds);

/// <summary>Everything flat: figures, notices, the small map, the start and the end. Without a window nobody reads it.</summary>
public interface IBattleHud
{
    /// <summary>Takes the loading picture away in a second; the action runs just before.</summary>
    void DisMaskBg(Action? action) => action?.Invoke();
    /// <summary>Behind the loading picture: what shows only later in the battle is made ready.</summary>
    void PreloadAtlas() { }
    void SetRegion(string region) { }
    void SetBattleMode(GAME_MODE mode) { }
    void SetIsReplay() { }
    void ShowBattleMap(RemoteWorld world, MapInfo map, GAME_MODE mode, bool isReplay) { }
    void UpdateBattleMap() { }
    /// <param name="aim">Shows or hides the aim: not before the banner has gone.</param>
    void PlayStart(GAME_MODE mode, MapInfo map, Action<bool> aim) => aim(true);
    void PlayReplayStart(GAME_MODE mode, MapInfo map) { }
    /// <summary>The tutorial on this HUD.</summary>
    IBattleGuide? CreateGuide(GameBattle battle) => null;

    void UpdateUI(BattleFigures figures) { }
    void InitFoothUI(FootholdObj point, TEAM_TYPE selfTeam) { }
    void InitAssaultPointUI(AssaultPointObj point, TEAM_TYPE selfTeam) { }
    void InitAirportMode(AirportModeObj airports, TEAM_TYPE selfTeam) { }
    void InitTDMObj(TeamdeathObj match, TEAM_TYPE selfTeam) { }
    void InitEscortUI(PhysicsPayloadObj payload, TEAM_TYPE selfTeam) { }
    /// <summary>Tells how far the mode's task is done.</summary>
    /// <param name="over">The result, once the battle has ended.</param>
    void UpdateModePanel(GAME_MODE mode, PB_TN_SC_GameOver? over) { }

    /// <param name="angle">Degrees on the screen.</param>
    void ShowTerrainWarning(float angle) { }
    void CloseTerrainWarning() { }
    void ShowDangerUI(float angle, float health) { }
    /// <summary>Says something in passing. Newcomers are spared it.</summary>
    void ShowMsgHint(string msg, bool disableSE) { }
    void AddKillTip(string killer, string victim) { }
    /// <param name="killer">Who has sunk the player's ship; null when nobody is to be named.</param>
    void ShowSunkBy(string? killer) { }
    void ShowKillAch(string text) { }
    void ShowAllKIll(string text) { }
    void ShowKillName(string nickname, int rate, int reward) { }
    void ShowEnemyHit(GUN_TYPE weapon, int points) { }
    void ShowPlayerHit(int points) { }
    void ShowPLHit(int planes) { }

    void ShowGameOverState() { }
    void CloseGameOverState() { }
    void DisUI() { }
    void ShowGameOverUI(int selfScore, int enemyScore) { }
    void CloseGameOverUI() { }
    /// <summary>Presents the winners, best first; the action follows.</summary>
    /// <param name="cut">Takes away the battle, once nothing of it is seen any more.</param>
    void StartGameOverStage(List<PhysicsShipObj> winners, ResultData? mvp, Action cut, Action end)
    {
        cut();
        end();
    }
    void ShowReward(RefreshInfoRes result, Action closed) => closed();
    /// <param name="result">What the lobby told of the battle, once it has.</param>
    void ShowResult(ResultTable rows, bool isFinal, RefreshInfoRes? result) { }
    void ShowReplayToolbar(GameReplay replay) { }
    void ShowReplayResult(ResultTable rows) { }
}

/// <summary>Leads a player through the battles of the training.</summary>
public interface IBattleGuide
{
    void StartGuide(PhysicsShipObj ownShip);
    void Update();
    void ProcGameOver();
}
