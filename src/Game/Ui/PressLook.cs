using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>
/// How a button of the kit answers the pointer: a veil of light under it, and a face that goes down with all that stands
/// on it when pressed. A button whose picture has no pressed one is locked and stays still.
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
    /// <summary>The resting picture and the pressed one, while the button is down.</summary>
    (string Normal, string Pressed)? shown;
    /// <summary>What stands on the face, and where it stood when the face went down.</summary>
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
    }

    /// <summary>The pictures come in pairs: "key_n" and "key_p", "LegionBtn" and "LegionBtnDown", "bottom_battle" and "bottom_battle_down".</summary>
    string? Pressed
    {
        get
        {
            if (picture is not { SpriteName: { Length: > 0 } name }) return null;
            if (name.EndsWith("_n", StringComparison.Ordinal)) return name[..^1] + "p";
            var pictures = Stage.Interface.Pictures;
            foreach (var ending in (ReadOnlySpan<string>)["Down", "_down"])
                if (pictures.Sprite(picture.Atlas, name + ending) != null) return name + ending;
            return null;
        }
    }

    void ITouchTarget.Hovered(bool isOver)
    {
        if (Veil != null && !(isOver && Pressed == null)) TweenAlpha.Begin(Veil.Object, HoverTime, isOver ? VeilAlpha : 0);
    }

    void ITouchTarget.Pressed(Touch touch) => GoDown();
    void ITouchTarget.Released(Touch touch) => GoUp();
    void ITouchTarget.DraggedOut(Touch touch) => GoUp();
    void ITouchTarget.DraggedOver(Touch touch) { if (touch.Owner == Object) GoDown(); }
    protected override void Hidden() => GoUp();

    void GoDown()
    {
        if (shown != null || Pressed is not { } pressed) return;
        shown = (picture!.SpriteName, pressed);
        picture.SpriteName = pressed;
        carried.Clear();
        foreach (var child in Transform.Children)
        {
            if (child == Veil?.Transform) continue;
            // One that is still on its way up stands where it is bound for.
            var place = child.Object.Get<TweenPosition>() is { IsPlaying: true } moving ? moving.To : child.LocalPosition;
            carried.Add((child, place));
            TweenPosition.Begin(child.Object, DownTime, place - new Vector3(0, Drop, 0), Easing.EaseOut);
        }
    }

    void GoUp()
    {
        if (shown is not { } pair) return;
        shown = null;
        // The screen may have given it another picture meanwhile.
        if (picture!.SpriteName == pair.Pressed) picture.SpriteName = pair.Normal;
        foreach (var (it, place) in carried) if (it.IsAlive()) TweenPosition.Begin(it.Object, UpTime, place, Easing.EaseOut);
    }
}
