namespace Tessarn.Shared.Sim;

public enum ObjectState { ALIVE, APPEAR, SHIPDOWN, DEAD, READY }

/// <summary>
/// Whatever takes part in a battle. Each exists twice: the simulated one writes pose samples ten times a second,
/// the presented one reads them into steady motion.
/// </summary>
public class BaseObject
{
    public uint id;
    public ObjectState state;
    public bool IsUIDead() => state != ObjectState.ALIVE;
    /// <summary>Poses that the presentation has not played yet: x, y, rotation in radians, seconds to play them in.</summary>
    public Queue<Vector4>? shipPosQueue;
    public float smoothCount, smoothTime;
    public Vector3 smoothPRdis;
    /// <summary>Whether the simulation writes samples.</summary>
    public bool allowCreatePos;
}

/// <summary>A frame counter and the ships of a battle, simulated or presented.</summary>
public abstract class GameWorld<TShip> where TShip : BaseObject
{
    public int frame;
    public readonly List<TShip> ships = [];
}
