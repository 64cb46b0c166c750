namespace Tessarn.Game.Notes;

/// <summary>For all who wait until a chest has been seen.</summary>
public sealed class ChestNews
{
    /// <summary>A chest is being opened or revealed: no battle starts meanwhile.</summary>
    public bool isOpen;
}
