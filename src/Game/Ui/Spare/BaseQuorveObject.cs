namespace Tessarn.Game.Ui.Spare;

/// <summary>Looks children up through a cache that is shared by its class.</summary>
public class BaseQuorveObject
{
    /// <summary>Which cache the look-ups go through; empty means the one for everybody.</summary>
    protected virtual string GetChildPoolName() => "";

    public Transform? FindChild(Transform? parent, string childName) => TransPool.FindChild(parent, childName, GetChildPoolName());

    public void ClearChild() => TransPool.ClearPool(GetChildPoolName());
}
