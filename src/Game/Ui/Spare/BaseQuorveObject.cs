namespace Tessarn.Game.Ui.Spare;

/// <summary>The look-up of <see cref="QuorveObject"/> for objects that are no scene components.</summary>
public class BaseQuorveObject
{
    protected virtual string GetChildPoolName() => "";

    public Transform? FindChild(Transform? parent, string childName) => TransPool.FindChild(parent, childName, GetChildPoolName());
}
