/*
 * Lets the game's session and its replay run with no window. HeadlessScene stands in for view,
 * controls, camera and display at once: it passes the events on as text, asks a function for the
 * commands and keeps the final table. HeadlessBattle and HeadlessReplay hand it to StartGame and
 * note errors instead of showing them. Whoever drives them watches IsOver and Fault to know when
 * to stop.
 */
using Tessarn.Game.Battle.Session;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Battle;

/// <summary>
/// A battle scene without a picture. It says what a player would read, and lets somebody steer. Each answer names its interface:
/// one that the session no longer asks for doesn't compile.
/// </summary>
sealed class HeadlessScene(Func<PB_TN_UserCmd?> steer, Action<string> tell) : IBattleView, IBattleControls, IBattleCamera, IBattleHud
{
    /// <summary>
    /// Null until the end; once IsOver is true, the table is there.
    /// </summary>
    public ResultTable? Result { get; private set; }
    public bool IsOver { get; private set; }

    /// <summary>
    /// The ship and the angle are ignored, since the function knows whom it steers. It may answer
    /// null, as it does in a replay.
    /// </summary>
    PB_TN_UserCmd? IBattleControls.GetUserCmd(PhysicsShipObj ship, float viewAng) => steer();

    void IBattleHud.ShowEnemyHit(GUN_TYPE weapon, int points) => tell($"Hit for {points}");
    void IBattleHud.ShowPlayerHit(int points) => tell($"Taken {points}");
    void IBattleHud.AddKillTip(string killer, string victim) => tell($"{killer} sank {victim}");
    void IBattleHud.ShowKillAch(string text) => tell(text);
    void IBattleHud.ShowAllKIll(string text) => tell(text);
    void IBattleHud.InitFoothUI(FootholdObj point, TEAM_TYPE selfTeam) => tell($"A point to capture at {point.x:0}, {point.y:0}");
    void IBattleHud.InitAssaultPointUI(AssaultPointObj point, TEAM_TYPE selfTeam) =>
        tell($"A point to assault at {point.pointPosX:0}, {point.pointPosY:0}");
    void IBattleHud.InitEscortUI(PhysicsPayloadObj payload, TEAM_TYPE selfTeam) => tell($"A payload with {payload.m_totalProgress} steps to go");
    void IBattleHud.InitAirportMode(AirportModeObj airports, TEAM_TYPE selfTeam) => tell($"Two airports of {airports.team1Airport.maxHp} points");
    void IBattleHud.InitTDMObj(TeamdeathObj match, TEAM_TYPE selfTeam) => tell($"A deathmatch to {match.targetScore}");
    void IBattleHud.ShowGameOverUI(int selfScore, int enemyScore) => tell($"Over, {selfScore} : {enemyScore}");

    void IBattleHud.ShowResult(ResultTable rows, bool isFinal, RefreshInfoRes? result) => End(rows);
    void IBattleHud.ShowReplayResult(ResultTable rows) => End(rows);

    /// <summary>
    /// Sets both together, whether or not the result is called final. A later call replaces the
    /// table.
    /// </summary>
    void End(ResultTable rows) => (Result, IsOver) = (rows, true);
}

/// <summary>The session as the game has it, in a scene without a picture.</summary>
sealed class HeadlessBattle(string account, HeadlessScene scene) : GameBattle(account)
{
    public string? Fault { get; private set; }
    /// <summary>How many dialogs a player would have to close.</summary>
    public int Faults { get; private set; }

    protected override void EnterScene() => StartGame(scene, scene, scene, _ => scene);
    /// <summary>
    /// Never calls reply, so nothing that waits for it goes on.
    /// </summary>
    protected override void AskForResult(Action<RefreshInfoRes> reply) { }

    /// <summary>
    /// Keeps the latest text only, while Faults counts them all. Match.Play stops as soon as Fault
    /// is set, so without it a broken session would run until its time is up.
    /// </summary>
    public override void ErrorDailog(string tip) => (Fault, state, Faults) = (tip, BattleState.FREE, Faults + 1);
}

sealed class HeadlessReplay(string recording, HeadlessScene scene) : GameReplay(recording)
{
    public string? Fault { get; private set; }

    protected override void EnterScene() => StartGame(scene, scene, scene, _ => scene);

    /// <summary>
    /// Match.Replay ends its loop on Fault and puts the text into its exception if no table has
    /// come.
    /// </summary>
    public override void ErrorDailog(string tip) => (Fault, state) = (tip, BattleState.FREE);
}
