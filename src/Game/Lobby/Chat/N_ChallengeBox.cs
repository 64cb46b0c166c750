using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>Two clans that meet: while captains are awaited, while they fight, and how it ended. The own clan is always on the left.</summary>
public sealed class N_ChallengeBox : N_BaseBox
{
    public Transform teamEnemy = null!, teamAlly = null!, itemReady = null!, itemBattle = null!, itemResult = null!;
    public EventTrigger btnChallenge = null!;

    protected override string GetChildPoolName() => "N_ChallengeBox";

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var room = (AskLegionMsg)msg;
        var asked = room.msg.sourceId == Owner.clan;
        ShowTeam(teamAlly, asked ? room.msg.sourceRegion : room.msg.targetRegion, asked ? room.msg.sourceName : room.msg.targetName);
        ShowTeam(teamEnemy, asked ? room.msg.targetRegion : room.msg.sourceRegion, asked ? room.msg.targetName : room.msg.sourceName);
        ShowState(itemReady, room.status == (int)ChallengeBoxStatus.create, "LabelReady", "CHALLENGE_WAIT");
        ShowState(itemBattle, room.status == (int)ChallengeBoxStatus.battle, "LabelBattle", "Battle in progress");
        var isWon = room.winner == (asked ? 1 : 2);
        ShowState(itemResult, room.status == (int)ChallengeBoxStatus.over, isWon ? "LabelWin" : "LabelDefeat", isWon ? "VICTORY" : room.winner is 1 or 2 ? "DEFEAT" : "DRAW");
        OnClick(btnChallenge, static () => ClanWindowMag.inst?.mastercontrol?.ForwardLegionChallenge());
    }

    static void ShowTeam(Transform team, string region, string name)
    {
        team.Child<Sprite>("SpriteFlag").SpriteName = region;
        team.Child<Label>("LabelTeamName").Text = name;
    }

    static void ShowState(Transform item, bool isShown, string label, string text)
    {
        item.Object.Active = isShown;
        item.Child<Label>(label).SetText(isShown ? text : "");
    }
}
