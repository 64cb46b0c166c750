using System.Text.Json;
using Tessarn.Game.Flow;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>A letter that this device keeps: its text as it was fetched, and what it says.</summary>
public sealed record Letter(string Text, LegionNotice Notice);

/// <summary>Empties the mailbox on the server. From then on this device has the only copy of a letter.</summary>
public sealed class MailSystem : KVSingleton<MailSystem>
{
    /// <summary>Whoever is told of a new mail while another fetch is under way gets the same ones again.</summary>
    readonly HashSet<(string Player, string Mail)> taken = [];

    public void GetMails()
    {
        var player = GameCore.Instance.pd!;
        player.DealNoticeIds();
        RerodeviIO.GetMailsMsg(reply =>
        {
            if (!reply.success || reply.mails is not { Count: > 0 } mails) return;
            var letters = new List<string>();
            var read = mails.Select(mail => Take(player, mail, letters)).Where(static id => id.Length > 0).ToList();
            if (!Keep(letters))
            {
                // The server has the only copy: it stays there until a later visit.
                var lost = letters.ConvertAll(static text => IdOf(JSON.Load(text)));
                read.RemoveAll(lost.Contains);
                taken.ExceptWith(lost.Select(id => (player.id, id)));
            }
            if (read.Count > 0) RerodeviIO.RemoveMailsMsg(null, player.id, read);
        }, player.id);
    }

    /// <returns>The mail's id; empty for one that can't be read at all.</returns>
    string Take(Player player, string text, List<string> letters)
    {
        var id = "";
        try
        {
            var mail = JSON.Load(text);
            id = IdOf(mail);
            if (id.Length > 0 && taken.Contains((player.id, id))) return id;
            switch (mail["category"]?.ToString())
            {
                case "TRADE": player.AddTradeNotices(ContentOf<DonateNotice>(mail)); break;
                case "DONATE": player.AddDonateNotices(ContentOf<DonateNotice>(mail)); break;
                case "EMAIL":
                    ContentOf<LegionNotice>(mail);
                    letters.Add(text);
                    break;
            }
            taken.Add((player.id, id));
        }
        catch (JsonException fault) { Outlog.Error($"A mail can't be read: {fault.Message}"); }
        return id;
    }

    /// <summary>All in one go: each change of the settings waits for the disk.</summary>
    /// <returns>False when they won't be here at the game's next start.</returns>
    static bool Keep(List<string> letters)
    {
        var files = TessarnFileMgr.Instance;
        var kept = files.LoadEmail();
        var known = kept.Select(static text => IdOf(JSON.Load(text))).ToHashSet();
        var fresh = letters.FindAll(text => known.Add(IdOf(JSON.Load(text))));
        var isLasting = !LaunchSettings.Current.IsForgetful;
        if (fresh.Count == 0) return isLasting;
        News.Mail.hasGiftMail |= fresh.Exists(IsGift);
        if (!files.SaveEmail([.. kept, .. fresh])) return false;
        files.SaveHasEmail(true);
        return isLasting;

        static bool IsGift(string text) => ContentOf<LegionNotice>(JSON.Load(text)) is { msgType: (int)BaseMsgType.Gift, gem: > 0 };
    }

    /// <summary>The letters that this device keeps, the oldest first.</summary>
    public static List<Letter> Load() =>
        TessarnFileMgr.Instance.LoadEmail().ConvertAll(static text => new Letter(text, ContentOf<LegionNotice>(JSON.Load(text))));

    /// <summary>Throws letters away.</summary>
    public static void Drop(Predicate<LegionNotice> which)
    {
        var letters = Load();
        if (letters.RemoveAll(letter => which(letter.Notice)) > 0)
            TessarnFileMgr.Instance.SaveEmail(letters.ConvertAll(static letter => letter.Text));
    }

    static T ContentOf<T>(Variant mail) where T : class => mail["content"]?.Make<T>() ?? throw new JsonException("It has no content");
    static string IdOf(Variant mail) => mail["mailId"]?.ToString() ?? "";
}
