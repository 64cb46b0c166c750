using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>
/// How a button of the kit answers the pointer: a veil of light under it, and a face that goes down with its text when
/// pressed. The screens' binders change the picture too; both mean the same pair of names.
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
    Vector3 rest;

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
        if (Face == null) return;
        rest = Face.Transform.LocalPosition + new Vector3(0, Lip / 2, 0);
        Face.Transform.LocalPosition = rest;
        if (Face is Label { Fit: LabelFit.Shrink } text) text.Size = picture.Size - new Vector2(32, Lip);
    }

    void ITouchTarget.Hovered(bool isOver)
    {
        if (Veil != null) TweenAlpha.Begin(Veil.Object, HoverTime, isOver ? VeilAlpha : 0);
    }

    void ITouchTarget.Pressed(Touch touch) => Press(true);
    void ITouchTarget.Released(Touch touch) => Press(false);
    void ITouchTarget.DraggedOut(Touch touch) => Press(false);

    void Press(bool down)
    {
        if (picture != null) picture.SpriteName = down ? Swap(picture.SpriteName, "_n", "_p") : Swap(picture.SpriteName, "_p", "_n");
        if (Face != null) TweenPosition.Begin(Face.Object, down ? DownTime : UpTime, down ? rest - new Vector3(0, Drop, 0) : rest, Easing.EaseOut);
    }

    static string Swap(string name, string from, string to) => name.EndsWith(from, StringComparison.Ordinal) ? name[..^2] + to : name;
}
