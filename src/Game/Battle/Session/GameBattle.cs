namespace Tessarn.Game.Battle.Session;

/// <summary>One battle, from the server that was found to the way back to the lobby.</summary>
public class GameBattle
{
    public GameBattle(string pid) { }
    protected GameBattle() { }

    /// <summary>Once a rendered frame.</summary>
    public virtual void Update() { }
    /// <summary>Once a fixed step of 0.1 s.</summary>
    public virtual void FixedUpdate() { }
    public void Dispose() { }
}
