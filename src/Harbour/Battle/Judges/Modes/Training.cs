using System.Collections.Concurrent;
using System.Numerics;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>
/// The guided first battle. One enemy comes to where the next lesson needs it; when the lessons are done there is a point
/// to be taken. The game reports each lesson that is finished.
/// </summary>
sealed class Training : Capture
{
    const int NeverReturns = 3600;
    /// <summary>Near enough for a beginner's shells to find their ship, and beside the own masts.</summary>
    static readonly Vector2 first = new(19, 62);
    const int HitsToSink = 3;

    readonly ConcurrentQueue<int> reports = new();
    int stage;
    Vector2 enemyPlace, ownPlace;
    float enemyAngle;

    public Training(Fight fight) : base(fight)
    {
        locked = 0;
        var area = fight.Outline.redTeamArea.SelectMany(static a => a.Vertices).ToList();
        ownPlace = (area.Aggregate(Vector2.Min) + area.Aggregate(Vector2.Max)) / 2;
        (enemyPlace, enemyAngle) = (ownPlace + first, MathF.PI / 2);
    }

    public override int TotalFrames => 18000;
    protected override int TakeSpeed => 10;
    protected override int FullScore => 100;
    public override TEAM_TYPE WinnerAtTheEnd() => TEAM_TYPE.TEAM_2;

    /// <summary>Targets fall apart after a few hits, and at once when a torpedo strikes.</summary>
    public override int Harm(Seat victim, GUN_TYPE type, int points) =>
        victim.Team == TEAM_TYPE.TEAM_1 ? points : type == GUN_TYPE.GUN_TORPEDO ? victim.Body.GetMaxHp() : victim.Body.GetMaxHp() / HitsToSink + 1;

    public void Report(int lesson) => reports.Enqueue(lesson);

    public override int ReturnSeconds(TEAM_TYPE team) => NeverReturns;
    public override void Begin() { }

    protected override Decision? Make(int frame) => stage < PB_TN_CS_ClientMsg.LastLesson ? null : base.Make(frame);

    public override PB_TN_MoveState Berth(Seat seat, int frame) =>
        seat.Team == TEAM_TYPE.TEAM_1 ? Casualties.Pose(ownPlace, 0) : Casualties.Pose(enemyPlace, enemyAngle);

    public override void Decide(int frame)
    {
        while (reports.TryDequeue(out var lesson)) if (lesson > stage) Begin(lesson, frame);
        if (stage >= PB_TN_CS_ClientMsg.LastLesson) base.Decide(frame);
    }

    void Begin(int lesson, int frame)
    {
        stage = lesson;
        var own = Fight.Seats.First(static s => s.Team == TEAM_TYPE.TEAM_1);
        var enemy = Fight.Seats.First(static s => s.Team == TEAM_TYPE.TEAM_2);
        var at = own.Body.GetPos();
        switch (lesson)
        {
            // On the left, outside the view: the player learns to look round.
            case PB_TN_CS_ClientMsg.LookLeft: Come(enemy, at + new Vector2(-70, 10), 0, frame); break;
            // On the right, where the tubes bear, and far enough ahead that who still looks at the last one turns to it by the right.
            case PB_TN_CS_ClientMsg.LookRight: Come(enemy, at + new Vector2(52, 30), 0, frame); break;
            case PB_TN_CS_ClientMsg.TakeTheHelm: Fight.Casualties.Enter(own, frame); break;
            case PB_TN_CS_ClientMsg.LastLesson:
                ownPlace = Where.Position - new Vector2(46, 143);
                Fight.Casualties.Enter(own, frame);
                break;
        }
    }

    void Come(Seat enemy, Vector2 at, float angle, int frame)
    {
        (enemyPlace, enemyAngle) = (at, angle);
        Fight.Casualties.Enter(enemy, frame);
    }
}
