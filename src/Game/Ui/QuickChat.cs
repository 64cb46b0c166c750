using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui;

/// <summary>Ready-made lines to say: a button opens the list, a choice sends its key, which everybody reads in a language of their own.</summary>
public sealed class QuickChat : QuorveObject, IKeyTarget
{
    const float Margin = 10;

    SceneObject button = null!, list = null!;
    SceneObject? cover;

    /// <summary>The list is there to choose from.</summary>
    public bool IsOpen => list is { IsActive: true };

    /// <param name="lines">Numbers of the lines; the key is the prefix with the number.</param>
    /// <param name="pause">Seconds after a line until the next.</param>
    public void Init(List<int> lines, string prefix, Action<uint, string> show, float pause)
    {
        (button, list, cover) = (Child<SceneObject>("BtnChat"), Child<SceneObject>("ItemChatSelect"), FindChild(Transform, "BtnDisable")?.Object);
        Open(false);
        if (cover != null) cover.Active = false;
        var send = GameCore.Instance.GetSendChatBySys(show);
        button.GetOrAdd<EventTrigger>().onPress.Add(() =>
        {
            // Its key reaches the button under the cover too.
            if (cover?.Active == true) return;
            AudioTools.Instance.PlayOE("ClickBtn");
            Open(!IsOpen);
        });
        var grid = list.Transform.Child<Transform>("ScrollChat/GridChat");
        for (var i = 0; i < grid.ChildCount; i++)
        {
            var choice = grid.GetChild(i);
            choice.Object.Active = i < lines.Count;
            if (i >= lines.Count) continue;
            var key = prefix + BasePanel.Digits(lines[i]);
            choice.Child<Label>("Label").SetText(key);
            choice.Object.GetOrAdd<EventTrigger>().onClick.Add(() =>
            {
                AudioTools.Instance.PlayOE("ClickBtn");
                Open(false);
                send?.Invoke(key);
                Rest(pause);
            });
        }
        grid.Object.Get<Layout>()?.Reposition();
        Fit(grid, Math.Min(lines.Count, grid.ChildCount));
    }

    /// <summary>The list is as high as its lines.</summary>
    void Fit(Transform grid, int lines)
    {
        if (grid.Object.Get<Grid>() is not { } rows || list.Get<Widget>() is not { } back) return;
        back.Height = lines * rows.CellHeight + Margin * 2;
        grid.LocalPosition = new(0, back.Height * (1 - back.Pivot.Y) - Margin - rows.CellHeight / 2, 0);
    }

    void Open(bool open)
    {
        list.Active = open;
        if (open) Stage.Keyboard.Listen(this);
        else Stage.Keyboard.Ignore(this);
        if (button.Get<Sprite>() is { } face) face.SpriteName = open ? "btn_Chat_close" : "btn_ChatButton_enabled";
    }

    protected override void Destroyed() => Stage.Keyboard.Ignore(this);

    /// <summary>Escape closes what is open before it leads out of the battle.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape) return false;
        Open(false);
        return true;
    }

    void Rest(float pause)
    {
        if (cover == null || pause <= 0) return;
        cover.Active = true;
        if (cover.Get<Sprite>() is { } fill) fill.FillAmount = 1;
        TweenFill.Begin(cover, pause, 0).OnFinished = () => cover.Active = false;
    }
}
