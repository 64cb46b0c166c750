namespace Tessarn.Game.Notes;

/// <summary>For the mail.</summary>
public sealed class MailNews
{
    /// <summary>A letter brought diamonds: the balance is to be asked for.</summary>
    public bool hasGiftMail;
}
