using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Lobby.Account;

/// <summary>Asks for the first time whether the account may go.</summary>
public sealed class SetDelConfirmPop : QuestionPop
{
    public Label labelContent = null!;

    public void Show(MasterControl mc, string title, string content, Action? cb)
    {
        labelContent.SetText(content);
        Ask(mc, title, "Confirm", () =>
        {
            Open<SetDelVerifyPop>("PopSetDelVerify")?.Show(mc, "DELETE_ACCOUNT", "DELETE_ACCOUNT_DESC2", cb);
            Object.Destroy();
        });
    }
}

/// <summary>Lets go only of an account whose captain types the word.</summary>
public sealed class SetDelVerifyPop : QuestionPop
{
    const string Word = "DELETE";

    public Label labelContent = null!, labelWarn = null!;
    /// <summary>The fields that take the word, in order.</summary>
    public Transform layout = null!;

    public void Show(MasterControl mc, string title, string content, Action? cb)
    {
        labelContent.SetText(content);
        labelWarn.Text = "";
        foreach (var field in layout.Object.AllBelow<TextInput>()) field.onChange.Add(() => labelWarn.Text = "");
        Ask(mc, title, "Confirm", () =>
        {
            if (!CheckIsVerify())
            {
                labelWarn.SetText("INPUT_ERROR");
                return;
            }
            cb?.Invoke();
            Object.Destroy();
        });
    }

    public bool CheckIsVerify() => string.Concat(layout.Object.AllBelow<TextInput>().Select(static field => field.Value)).ToUpperInvariant() == Word;
}
