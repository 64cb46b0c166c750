using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>A question to the clan and who may answer it.</summary>
sealed class ClanAsk(AskLegionMsg ask)
{
    static Player Own => GameCore.Instance.pd!;
    bool IsChallenge => ask.Kind == BaseMsgType.AskChallenge;

    public string Text => IsChallenge ? ClanTexts.Say("CHALLENGE_REQUEST_FROM", ask.msg.sourceName) : ClanTexts.Say("{0} Request to join.", ask.name);
    public bool MayAnswer => IsChallenge ? JobAdapter.Instance.AllowSetting(Own.job) : JobAdapter.Instance.AllowProcJoinAsk(Own.job);

    /// <param name="answered">The answer counts, and there is no other.</param>
    public void Answer(bool isAccepted, bool isBlocked, Action answered)
    {
        if (!MayAnswer) ClanWindowMag.inst?.ShowHint("No permission");
        else if (IsChallenge)
            RerodeviIO.ConfirmChallengeMsg(reply => { if (reply.success) answered(); }, Own.id, ask.msg.sourceId, ask.idx, isAccepted, isBlocked);
        else
        {
            // Whatever comes back, the question is closed.
            RerodeviIO.ConfirmClanMsg(null, Own.id, ask.id!, Own.clan, ask.idx, isAccepted, isBlocked);
            answered();
        }
    }
}
