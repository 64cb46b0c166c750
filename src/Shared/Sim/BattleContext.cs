using Tessarn.Engine.Physics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

/// <summary>
/// All that there is once for each battle. The game has one battle; a server steps many, on several threads,
/// and enters the context of each for the length of its step.
/// </summary>
public sealed class BattleContext
{
    [ThreadStatic] static BattleContext? current;

    /// <summary>The battle that this thread is in. The game, which has a stage, is always in its own.</summary>
    public static BattleContext Current => current ??= Stage.HasCurrent ? new()
        : throw new InvalidOperationException($"This thread is in no battle: {nameof(Enter)} its context first");

    public PhysicsWorld World = NewWorld();
    /// <summary>The way that an escorted ship takes, point by point; null on a map without one.</summary>
    public List<Vector2>? Escorts;
    public TEAM_TYPE SelfTeam;
    public int MatchPoint;
    /// <summary>Steps that were due while the server's commands were not there yet.</summary>
    public int RemoteStop;
    /// <summary>How far ships see, and how far they hear a submarine.</summary>
    public const float Sight = 300, Sonar = 50;
    /// <summary>The same in this battle: its servers say so.</summary>
    public float SightDistance = Sight, SonarDistance = Sonar;
    /// <summary>The full meter of the point that came last, as its servers have told it; each goes by its own.</summary>
    public int FullMeter = 1000;
    /// <summary>The link to the server goes by the quick way.</summary>
    public bool IsQuickLink = true;
    public readonly SyncManager Sync = new();
    public readonly ReadyGameData Room = new();

    internal static PhysicsWorld NewWorld() => new(XBox2D.DT);

    /// <summary>Makes this battle the current one of this thread until the answer is disposed.</summary>
    public Visit Enter()
    {
        var visit = new Visit(current);
        current = this;
        return visit;
    }

    public readonly struct Visit : IDisposable
    {
        readonly BattleContext? before;
        internal Visit(BattleContext? before) => this.before = before;
        public void Dispose() => current = before;
    }

    /// <summary>Puts the land and the borders of a map into the physics world, and its escort route beside it.</summary>
    public ParseSVG LoadMap(MapInfo map)
    {
        var outline = ParseSVG.Of(map);
        Escorts = outline.bezierEscorts;
        foreach (var wall in outline.svgShapes)
            if (wall.shapes.Count > 0) _ = new XBox2D(wall);
        return outline;
    }
}

/// <summary>The figures of the battle of the moment, among those by which the game is tuned.</summary>
public static class BattleConfig
{
    extension(GameConfig)
    {
        /// <summary>The full meter of the capture point.</summary>
        public static int MAX_FOOTHOLD => BattleContext.Current.FullMeter;
        public static bool IS_ACC_NETWORK { get => BattleContext.Current.IsQuickLink; set => BattleContext.Current.IsQuickLink = value; }
        /// <summary>How far a ship sees, and how far it hears one that dives.</summary>
        public static float LockDis => BattleContext.Current.SightDistance;
        public static float SubVisiableDis => BattleContext.Current.SonarDistance;
    }
}
