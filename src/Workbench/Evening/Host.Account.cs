using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Workbench.Evening;

// The account's own affairs.
sealed partial class Host
{
    public void TakeName(string name)
    {
        // The bars come in first.
        Game.Play(2);
        Press("MenuSet", "BtnCN");
        Game.Hand.Type(name);
        Press("PopChangeName(Clone)/SpriteBg/BtnConfirm", "PopSet(Clone)/SpriteBg/BtnClose");
        Need(Me.name == name, "The captain keeps the old name");
        Agree("took the name " + name);
    }

    public string MakeCode()
    {
        Press("MenuSet", "ItemBaseSet/BtnLink", "ItemCreate/BtnCreate");
        var code = Game.Hand.Find("ItemCreate/LabelCode").Get<Label>()!.PlainText;
        Press("PopLinkCode(Clone)/SpriteBg/BtnClose", "PopSet(Clone)/SpriteBg/BtnClose");
        return code;
    }
}

/// <summary>Another machine of the same player, with an account of its own until now.</summary>
sealed class SecondDevice(LaunchSettings settings) : Guest(settings)
{
    public void Follow(string code)
    {
        var given = Id;
        Game.Play(2);
        Press("MenuSet", "ItemBaseSet/BtnLink", "MenuInput", "ItemInput/Field");
        Game.Hand.Type(code.ToLowerInvariant());
        Press("ItemInput/BtnLink", "PopLinkDetail(Clone)/SpriteBg/BtnConfirm", "PopLinkConfirm(Clone)/SpriteBg/BtnConfirm");
        // The captain's battle may wait: the road need not end in the lobby.
        Await(() => Id != given, "The code brings nobody else");
        Console.WriteLine($"a code brought the second device to {Me.name}");
    }
}
