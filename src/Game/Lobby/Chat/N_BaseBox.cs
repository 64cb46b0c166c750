using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>The box of one line in the clan's chat. When its line has left the chat it goes by itself.</summary>
public abstract class N_BaseBox : BasePanel
{
    const float MostWider = 300;

    public Sprite box = null!;
    public BaseMsg rawData = null!;
    Action? remove;
    float widened;

    public virtual void Init(BaseMsg msg, Action? remove) => (rawData, this.remove) = (msg, remove);
    /// <summary>Ten times a second.</summary>
    public virtual void N_FixedUpdate() { }

    public float GetBoxHeight() => box.Height;
    public BaseMsg GetRawData() => rawData;

    protected override void FixedStep()
    {
        Widen();
        N_FixedUpdate();
        if (!rawData.destory) return;
        Object.Destroy();
        remove?.Invoke();
    }

    /// <summary>The chat grows with the window, and its boxes with the chat. In longer ones words and keys would drift apart.</summary>
    public void Widen()
    {
        var more = MathF.Min(Stage.Display.Canvas.X - Display.Design.X, MostWider) - widened;
        if (more == 0) return;
        widened += more;
        Object.Get<Widget>()!.Width += more;
        Widen(more);
    }

    protected virtual void Widen(float more)
    {
        var whole = box.Width;
        Reach(box.Transform);

        // What spans the box still does, and the rest keeps to the side on which it stands.
        void Reach(Transform part)
        {
            if (part.Object.Get<Widget>() is { } widget)
            {
                if (widget.Width < whole) return;
                widget.Width += more;
            }
            foreach (var inner in part.Children)
                if (inner.LocalPosition.X is var x and not 0) inner.LocalPosition += new Vector3(MathF.Sign(x) * more / 2, 0, 0);
                else Reach(inner);
        }
    }

    protected static void OnClick(Component widget, Action action) => EventTrigger.Get(widget.Object).onClick.Add(action);

    /// <summary>A click there shows the player or the clan that the line is about.</summary>
    protected static void Opens(Component widget, ClanWindowType type, string? id) =>
        OnClick(widget, () => ClanWindowMag.inst?.OpenWindow(type, id ?? ""));

    /// <summary>Writes who a line is from; a click on the name shows that player.</summary>
    protected void ShowSender(Label name)
    {
        var isOwn = rawData.id == Owner.id;
        name.Color = isOwn ? Color.White : new(0, 1, 1);
        if (isOwn) name.SetText("You");
        else name.Text = TextTool.Instance.Filter(rawData.name, out _);
        Opens(name, ClanWindowType.Player, rawData.id);
    }
}

/// <summary>What somebody says, in a bubble with the name beside it.</summary>
public sealed class N_ChatBox : N_BaseBox
{
    const int OneLine = 40, Lowest = 66, Frame = 44;

    public Label nameLabel = null!, msgLabel = null!, identityLabel = null!;
    bool isOwn;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var said = (ChatMsg)msg;
        msgLabel.Text = said.msg;
        identityLabel.SetText(JobAdapter.Instance.GetJobName(said.job));
        box.Height = msgLabel.Height > OneLine ? msgLabel.Height + Frame : Lowest;
        ShowSender(nameLabel);
        isOwn = msg.id == Owner.id;
        if (isOwn) Mirror();
    }

    protected override void Widen(float more)
    {
        foreach (var part in (Widget[])[box, nameLabel]) part.Transform.LocalPosition += new Vector3(isOwn ? more / 2 : -more / 2, 0, 0);
    }

    /// <summary>The template is that of the others; one's own lines are its mirror image.</summary>
    void Mirror()
    {
        (box.SpriteName, box.FlipX, nameLabel.Align) = ("bubble_you", true, Align.Left);
        foreach (var part in (Widget[])[box, nameLabel]) part.Transform.LocalPosition *= new Vector3(-1, 1, 1);
        nameLabel.Pivot = nameLabel.Pivot with { X = 1 - nameLabel.Pivot.X };
    }
}

/// <summary>News of the clan, as a pill in the middle.</summary>
public sealed class N_SysBox : N_BaseBox
{
    public Label msgLabel = null!;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var news = (SysMsg)msg;
        var (text, isGood) = ClanTexts.Of(news);
        msgLabel.Text = text;
        Show(box, msgLabel, isGood);
        Opens(box, ClanWindowType.Player, ClanTexts.AboutWhom(news));
    }

    protected override void Widen(float more) { }

    /// <summary>The pill is as long as its text.</summary>
    internal static void Show(Sprite box, Label text, bool isGood)
    {
        const int Shortest = 400, Longest = 1112, Ends = 112;
        box.SpriteName = isGood ? "SysMsgGood" : "SysMsgBad";
        box.Width = Math.Clamp(text.Width + Ends, Shortest, Longest);
        text.Width = Math.Min(text.Width, Longest - Ends);
    }
}
