using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>How news of the clan and answers to its questions read.</summary>
static class ClanTexts
{
    /// <param name="names">Of players and legions, as they were written.</param>
    public static string Say(string key, params string?[] names) =>
        TextTool.Instance.Text(key, [.. names.Select(static name => TextTool.Instance.Filter(name, out _))]);

    public static (string Text, bool IsGood) Of(SysMsg news) => news.Kind switch
    {
        BaseMsgType.Join => (Say("{0} joined the legion", news.name), true),
        BaseMsgType.Leave => (Say("{0} quit the legion", news.name), false),
        BaseMsgType.Kick => (Say("{0} was kicked out of the legion by {1}", news.msg.name, news.name), false),
        BaseMsgType.Promote => (Say("{0} was promoted by {1}", news.msg.name, news.name), true),
        BaseMsgType.Demote => (Say("{0} was demoted by {1}", news.msg.name, news.name), false),
        BaseMsgType.Leader => (Say("{0} has been promoted to Leader", news.name), true),
        BaseMsgType.Clear => (Say("{0} was kicked out of the legion", news.name), false),
        _ => (Say("The legion info is updated by {0}", news.name), true),
    };

    public static string? AboutWhom(SysMsg news) =>
        news.Kind is BaseMsgType.Kick or BaseMsgType.Promote or BaseMsgType.Demote ? news.msg.id : news.id;

    /// <summary>The question, and who decided it.</summary>
    public static (string Text, bool IsGood) OfJoining(AskLegionMsg answer)
    {
        var isAccepted = answer.status == (int)AskChallengeStatus.accept;
        var isTooLate = answer.status == (int)AskChallengeStatus.overtime;
        var end = isTooLate ? Say("CLAN_ALREADY_JOIN", answer.msg.name) : Say(DecidedBy(answer.status), answer.name);
        return (Say("{0} Request to join.", answer.msg.name) + end, isAccepted);
    }

    static string DecidedBy(int status) => (AskChallengeStatus)status switch
    {
        AskChallengeStatus.accept => "Accepted by {0}",
        AskChallengeStatus.rejectBlacklist => "REJECT_AND_BLACKLIST_BY",
        _ => "Rejected by {0}",
    };

    /// <summary>How far a challenge between two clans has got, as one of them sees it.</summary>
    public static (string Text, bool IsGood) OfChallenge(AskLegionMsg news, bool isOurs)
    {
        if (news.status == (int)AskChallengeStatus.create) return (Say("CHALLENGE_REQUEST_TO", news.name, news.msg.targetName), true);
        var answer = (AskChallengeStatus)news.status switch
        {
            AskChallengeStatus.accept => "Accept",
            AskChallengeStatus.rejectBlacklist => "REJECT_AND_BLACKLIST",
            _ => "Reject",
        };
        var text = isOurs
            ? Say("CHALLENGE_REQUEST_CONFIRM", news.msg.targetName, Say(answer))
            : Say("CHALLENGE_REQUEST_FROM", news.msg.sourceName) + Say(DecidedBy(news.status), news.name);
        return (text, news.status == (int)AskChallengeStatus.accept);
    }
}
