using Tessarn.Game.Flow;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>Empties the mailbox on the server. From then on this device has the only copy of a letter.</summary>
public sealed class MailSystem : KVSingleton<MailSystem>
{
    const int Gift = 15;

    public void GetMails()
    {
        var player = GameCore.Instance.pd!;
        player.DealNoticeIds();
        RerodeviIO.GetMailsMsg(reply =>
        {
            if (!reply.success || reply.mails is not { Count: > 0 } mails) return;
            var letters = new List<string>();
            var read = mails.Select(mail => Take(player, mail, letters)).Where(static id => id.Length > 0).ToList();
            Keep(letters);
            if (read.Count > 0) RerodeviIO.RemoveMailsMsg(null, player.id, read);
        }, player.id);
    }

    /// <returns>The mail's id.</returns>
    static string Take(Player player, string text, List<string> letters)
    {
        var mail = JSON.Load(text);
        var content = mail["content"];
        switch (mail["category"]?.ToString())
        {
            case "TRADE": player.AddTradeNotices(content!.Make<DonateNotice>()); break;
            case "DONATE": player.AddDonateNotices(content!.Make<DonateNotice>()); break;
            case "EMAIL": letters.Add(text); break;
        }
        return IdOf(mail);
    }

    /// <summary>All in one go: each change of the settings waits for the disk.</summary>
    static void Keep(List<string> letters)
    {
        var files = TessarnFileMgr.Instance;
        var kept = files.LoadEmail();
        var known = kept.Select(static text => IdOf(JSON.Load(text))).ToHashSet();
        letters.RemoveAll(text => !known.Add(IdOf(JSON.Load(text))));
        if (letters.Count == 0) return;
        News.Mail.hasGiftMail |= letters.Exists(static text => JSON.Load(text)["content"]!.Make<LegionNotice>() is { msgType: Gift, gem: > 0 });
        files.SaveEmail([.. kept, .. letters]);
        files.SaveHasEmail(true);
    }

    static string IdOf(Variant mail) => mail["mailId"]?.ToString() ?? "";
}
