using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Server;

namespace Tessarn.Game.Lobby.Compete;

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
            var read = mails.Select(mail => Take(player, mail)).Where(static id => id.Length > 0).ToList();
            if (read.Count > 0) RerodeviIO.RemoveMailsMsg(null, player.id, read);
        }, player.id);
    }

    /// <returns>The mail's id.</returns>
    static string Take(Player player, string text)
    {
        var mail = JSON.Load(text);
        var (id, content) = (IdOf(mail), mail["content"]);
        switch (mail["category"]?.ToString())
        {
            case "TRADE": player.AddTradeNotices(content!.Make<DonateNotice>()); break;
            case "DONATE": player.AddDonateNotices(content!.Make<DonateNotice>()); break;
            case "EMAIL": Keep(text, id, content!.Make<LegionNotice>()); break;
        }
        return id;
    }

    static void Keep(string text, string id, LegionNotice letter)
    {
        var files = TessarnFileMgr.Instance;
        var kept = files.LoadEmail();
        if (kept.Exists(known => IdOf(JSON.Load(known)) == id)) return;
        if (letter is { msgType: Gift, gem: > 0 }) EmailPop.hasGiftMail = true;
        files.SaveEmail([.. kept, text]);
        files.SaveHasEmail(true);
    }

    static string IdOf(Variant mail) => mail["mailId"]?.ToString() ?? "";
}
