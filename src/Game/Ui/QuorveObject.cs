namespace Tessarn.Game.Ui;

/// <summary>The base of every screen behaviour.</summary>
public abstract class QuorveObject : Component
{
    /// <summary>
    /// A direct child by name, or a descendant by a path of names;
    /// null where the template has none. What must be there is a field, or <c>Child</c>.
    /// </summary>
    public static Transform? FindChild(Transform? parent, string childName) => parent.OrNull()?.Find(childName);
}
