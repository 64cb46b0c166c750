namespace Tessarn.Game.Notes;

/// <summary>For the mail.</summary>
public sealed class MailNews
{
    /// <summary>A letter brought diamonds: the balance is to be asked for.</summary>
    public bool hasGiftMail;
    /// <summary>To whom the next letter goes, by name.</summary>
    public string receiver = "";
}
