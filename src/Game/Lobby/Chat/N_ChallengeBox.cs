using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>Two clans that meet: while captains are awaited, while they fight, and how it ended. The own clan is always on the left.</summary>
public sealed class N_ChallengeBox : N_BaseBox
{
    public Transform teamEnemy = null!, teamAlly = null!, itemReady = null!, itemBattle = null!, itemResult = null!;
    public EventTrigger btnChallenge = null!;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var room = (AskLegionMsg)msg;
        var asked = ShowDuel(teamAlly, teamEnemy, room.msg);
        ShowState(itemReady, room.status == (int)ChallengeBoxStatus.create, "LabelReady", "CHALLENGE_WAIT");
        ShowState(itemBattle, room.status == (int)ChallengeBoxStatus.battle, "LabelBattle", "Battle in progress");
        ShowOutcome(itemResult, room.status == (int)ChallengeBoxStatus.over, room.winner, asked);
        OnClick(btnChallenge, () => masterControl.ForwardLegionChallenge());
    }

    static void ShowState(Transform item, bool isShown, string label, string text)
    {
        item.Object.Active = isShown;
        item.Child<Label>(label).SetText(isShown ? text : "");
    }
}
