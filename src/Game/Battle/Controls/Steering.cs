namespace Tessarn.Game.Battle.Controls;

/// <summary>What the player's hands ask of the ship: a turn and a gear. The panel's parts are pressed by name, by touch or by their keys.</summary>
public abstract class Steering
{
    /// <summary>What a key asks for.</summary>
    public const int FREE = 0, LEFT = 1, RIGHT = 2, UP = 3, DOWN = 4;
    public const int MAX_GEARS = 5;

    readonly bool[] held = new bool[DOWN + 1];

    /// <summary>The turn, to starboard positive.</summary>
    public int btnX { get; protected set; }
    /// <summary>The gear.</summary>
    public int btnY { get; protected set; }

    protected bool IsHeld(int key) => held[key];
    protected virtual void Hold(int key, bool isHeld) => held[key] = isHeld;

    /// <summary>Which of two keys is held. Against each other they do nothing.</summary>
    protected int Way(int less, int more) => (held[more] ? 1 : 0) - (held[less] ? 1 : 0);
    protected int Turn => Way(LEFT, RIGHT);

    static int KeyOf(string part) => part switch { "move" => UP, "stop" => DOWN, "left" => LEFT, "right" => RIGHT, _ => FREE };

    public virtual void KeyDown(string part) { if (KeyOf(part) is not FREE and var key) Hold(key, true); }
    public virtual void KeyUp(string part) { if (KeyOf(part) is not FREE and var key) Hold(key, false); }

    /// <summary>A held key turns by a step; without one the ship comes back to straight on.</summary>
    protected void SteerByKeys() => btnX = Turn == 0 ? btnX - Math.Sign(btnX) : Math.Clamp(btnX + Turn, -MAX_GEARS, MAX_GEARS);

    /// <summary>Once a step of 0.1 s.</summary>
    /// <param name="share">The speed, as a share of the best.</param>
    public abstract void Update(float share, float maxSpeed);

    public virtual void Reset()
    {
        for (var key = LEFT; key <= DOWN; key++) Hold(key, false);
        (btnX, btnY) = (0, 0);
    }

    /// <summary>Lets go of everything, and the ship sails on.</summary>
    public virtual void ResetNotStop()
    {
        var gear = btnY;
        Reset();
        btnY = gear;
    }

    // Only the wheel can be dragged, and only the four keys tell which is held and how fast the ship is.

    public virtual void procDrag(string part) { }
    public virtual void SetAllowDrag(bool b) { }
    public virtual int GetArwState() => FREE;
    public virtual void ChangeSpeed(float share, float maxSpeed) { }
}
