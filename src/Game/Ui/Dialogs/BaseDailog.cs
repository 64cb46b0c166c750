using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Dialogs;

/// <summary>A question or a message with its buttons. It outlives a change of scene until it is answered.</summary>
public sealed class BaseDailog : ButtonInterface, IKeyTarget
{
    const float ScaleTime = 0.2f;

    public Label labelTitle = null!, labelDesc = null!;
    public BoxCollider col = null!;
    public Transform spriteBg = null!;
    public SceneObject btnRetry = null!, btnCancel = null!, btnConfirm = null!, disBtn = null!;
    public bool autoDispose;
    public Action? yesAction, noAction, sureAction;
    bool isClosing;

    protected override void Wake()
    {
        Caption(btnRetry).SetText("YES");
        Caption(btnCancel).SetText("NO");
        Caption(btnConfirm).SetText("OK");
        spriteBg.LocalScale = Vector3.Zero;
        disBtn.Active = false;
        Object.KeepAcrossScenes();
        Stage.Keyboard.Listen(this);
    }

    static Label Caption(SceneObject button) => button.Transform.Child<Label>("LabelName");

    public void ShowDailog(string title, string txt, bool modal, Action? yes, Action? no, Action? sure, bool autoDis, object?[] otx)
    {
        SetTitle(title, true);
        // Without arguments nothing is filled in: the text of a fault may have braces of its own.
        if (otx.Length == 0) SetDescription(txt, true);
        else labelDesc.SetText(txt, otx);
        autoDispose = autoDis;
        col.Enabled = modal;
        (yesAction, noAction, sureAction) = (yes, no, sure);
        ShowButtons(yes != null);
        Show();
    }

    public void SetTitle(string s, bool needChange) => Set(labelTitle, s, needChange);
    public void SetDescription(string s, bool needChange) => Set(labelDesc, s, needChange);

    public void SetConfirmBtn(Action? ac, string tx)
    {
        Caption(btnConfirm).Text = tx;
        sureAction = ac;
        ShowButtons(false);
    }

    public void Show() => TweenScale.Begin(spriteBg.Object, ScaleTime, Vector3.One, Easing.EaseOut);

    public void readyDis()
    {
        if (!autoDispose || !spriteBg.IsAlive()) return;
        isClosing = true;
        TweenAlpha.Begin(col.Object, ScaleTime, 0);
        TweenScale.Begin(spriteBg.Object, ScaleTime, Vector3.Zero, Easing.EaseIn).OnFinished = dis;
    }

    public void dis() => Object.Destroy();

    public override void procTouchUp(SceneObject n)
    {
        switch (n.Name)
        {
            case "BtnRetry": Answer(yesAction); break;
            case "BtnCancel": Answer(noAction); break;
            case "BtnConfirm": Answer(sureAction); break;
            case "Dis": dis(); break;
        }
    }

    void Answer(Action? action)
    {
        // A dialog that closes by its buttons must always have a way out, and a double click is one answer.
        if (isClosing || action == null && !autoDispose) return;
        action?.Invoke();
        readyDis();
    }

    /// <summary>Escape is the safe answer, Enter the only one. Who is typing when it comes up means neither.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (Stage.Focus != null) return false;
        if (repeat || !col.Enabled) return col.Enabled;
        if (btnCancel.Active && key == Key.Escape) Answer(noAction);
        else if (btnConfirm.Active && key is Key.Escape or Key.Enter) Answer(sureAction);
        return true;
    }

    void ShowButtons(bool two)
    {
        btnRetry.Active = btnCancel.Active = two;
        btnConfirm.Active = !two;
    }

    static void Set(Label label, string s, bool needChange)
    {
        if (needChange) label.SetText(s);
        else label.Text = s;
    }
}
