using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>
/// How a button of the kit answers the pointer: a veil of light under it, and a face that goes down with all that stands
/// on it when pressed. The screens' binders change the picture too; both mean the same pair of names. A button without such
/// a pair is locked and stays still.
/// </summary>
public sealed class PressLook : Component, ITouchTarget
{
    const float HoverTime = 0.1f, DownTime = 0.06f, UpTime = 0.12f;

    /// <summary>How far the face goes down, and how high the lip below it is.</summary>
    public float Drop = 5, Lip = 6;
    public float VeilAlpha = 0.12f;
    public Widget? Face;
    public Sprite? Veil;
    Sprite? picture;
    readonly List<(Transform It, Vector3 Place)> carried = [];

    protected override void Wake()
    {
        picture = Object.Get<Sprite>();
        Face ??= Transform.Find("LabelName")?.Object.Get<Widget>();
        Veil ??= Transform.Find("Veil")?.Object.Get<Sprite>();
        if (picture == null) return;
        if (Veil != null)
        {
            Veil.Size = picture.Size - new Vector2(0, Lip);
            Veil.Transform.LocalPosition = new(0, Lip / 2, 0);
            Veil.Alpha = 0;
        }
        if (Face != null) Face.Transform.LocalPosition += new Vector3(0, Lip / 2, 0);
        if (Face is Label { Fit: LabelFit.Shrink } text) text.Size = picture.Size - new Vector2(32, Lip);
        foreach (var child in Transform.Children) if (child != Veil?.Transform) carried.Add((child, child.LocalPosition));
    }

    bool IsLocked => picture is not { SpriteName: [.., '_', 'n' or 'p'] };

    void ITouchTarget.Hovered(bool isOver)
    {
        if (Veil != null && !(isOver && IsLocked)) TweenAlpha.Begin(Veil.Object, HoverTime, isOver ? VeilAlpha : 0);
    }

    void ITouchTarget.Pressed(Touch touch) => Press(true);
    void ITouchTarget.Released(Touch touch) => Press(false);
    void ITouchTarget.DraggedOut(Touch touch) => Press(false);
    void ITouchTarget.DraggedOver(Touch touch) { if (touch.Owner == Object) Press(true); }

    void Press(bool down)
    {
        if (IsLocked) return;
        picture!.SpriteName = picture.SpriteName[..^1] + (down ? 'p' : 'n');
        foreach (var (it, place) in carried)
            if (it.IsAlive()) TweenPosition.Begin(it.Object, down ? DownTime : UpTime, down ? place - new Vector3(0, Drop, 0) : place, Easing.EaseOut);
    }
}
