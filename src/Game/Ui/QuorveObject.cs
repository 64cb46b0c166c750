namespace Tessarn.Game.Ui;

/// <summary>The base of every screen behaviour: finds the widgets of its template by name, through a cache shared by its class.</summary>
public abstract class QuorveObject : Component
{
    /// <summary>Which cache the look-ups go through; empty means the one for everybody.</summary>
    protected virtual string GetChildPoolName() => "";

    /// <summary>
    /// A direct child by name, or a descendant by a path of names;
    /// null where the template has none. What must be there is a field, or <c>Child</c>.
    /// </summary>
    public Transform? FindChild(Transform? parent, string childName) => TransPool.FindChild(parent, childName, GetChildPoolName());

    public void ClearChild() => TransPool.ClearPool(GetChildPoolName());
}
