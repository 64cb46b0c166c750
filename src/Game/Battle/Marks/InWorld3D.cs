using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Marks;

/// <summary>A widget that floats over something in the world. The nearer it is, the further in front; the player's target comes first.</summary>
public abstract class InWorld3D : QuorveObject
{
    public Panel? mainPanel;
    public bool isFront, isShow = true, isVisiable = true;
    /// <summary>How far it gives way to what is nearer, as a share of its distance.</summary>
    public Vector2 aside;
    int lastDepth;

    /// <summary>Shows only what matters most, because there is no room for more.</summary>
    public virtual bool IsBrief { get; set; }

    /// <param name="home">Its place over what it stands for, seen from where it has given way to.</param>
    public virtual void PointAt(Vector2 home) { }

    protected override void Wake() => mainPanel = Object.Get<Panel>();

    public virtual void SetDepth(int depth) { if (mainPanel != null) mainPanel.Depth = depth; }

    public void SetUIDepth(int curDepth, int maxDepth)
    {
        var depth = isFront ? maxDepth : curDepth;
        if (depth != lastDepth) SetDepth(lastDepth = depth);
    }

    /// <param name="ctDis">From the camera to what it floats over.</param>
    public void UpdateVisiable(float ctDis)
    {
        isVisiable = ctDis <= GameConfig.LockDis;
        ApplyVisible();
    }

    protected void ApplyVisible() => Object.Active = isShow && (isVisiable || isFront);
}
