namespace Tessarn.Game.Ui;

/// <summary>A screen that hears what is touched on it. The touched widget's name tells which button it was.</summary>
public abstract class ButtonInterface : QuorveObject
{
    public virtual void procTouchDown(SceneObject n) { }
    public virtual void procTouchUp(SceneObject n) { }
    /// <summary>v is how far the touch moved, in pixels.</summary>
    public virtual void procDrag(SceneObject n, Vector2 v) { }
    public virtual void procDragOut(SceneObject n) { }
    public virtual void procDragIn(SceneObject n) { }
    public virtual void procDragEnd(SceneObject n) { }
    public virtual void procCloseFX() { }
}
