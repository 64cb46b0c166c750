using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Evening;

/// <summary>The second player of the evening, in a process of its own: joins the clan, asks for parts, comes along into the room.</summary>
sealed partial class Mate(LaunchSettings settings) : Guest(settings)
{
    public const string Joined = "Here I am", Thanks = "Thanks for ", Ready = "Ready!";
    /// <summary>The first player has parts of this ship to spare.</summary>
    const string Wanted = "CURLEW";
    const int Part = 1;

    public void Accompany(string clanName)
    {
        OpenChat();
        LeaveLegion();
        FindLegion(clanName);
        Press(Legion + "ClanRequestJoinBtn", Yes);
        Await(() => Me.clanName == clanName, "Nobody lets the second player in");
        // The tab is built anew for the new legion.
        Game.Play(2);
        Press("RequestBtn");
        var ship = Game.Stage.FindAny<SelectRequestPop>()!.gridSR.Transform.Children.First(static row => row.Child<Label>("LabelShipName").Text == Wanted);
        PressIn(ship, $"GridProp/{Part}/BtnChoose");
        var wish = Await<N_RequestBox>(static box => box.rawData!.id == Id, "The own wish does not show");
        Say(Joined);

        Await(() => !wish.receivedLabel.Text.StartsWith('0'), "Nobody gives parts");
        Say(Thanks + wish.receivedLabel.Text);

        var leader = Hear(Host.Aboard).Line;
        PressIn(Await<N_TeamBattleBox>(team => team.CheckInTeam(leader.id!) && team.AllowJoin(), "No team gathers").Transform, "Box/GridBtn/JoinBtn");
        ChooseAnotherShip();
        Fight(leader.name!);
        // What the chat brought is told at home.
        Game.Play(2);
        Press("PopReceive(Clone)/SpriteBg/Front/BtnClose");
        OpenChat();

        // Joins the challenge from the chat, and is at home when its battle begins.
        PressIn(Await<N_ChallengeBox>(static box => box.rawData is AskLegionMsg { status: (int)ChallengeBoxStatus.create }, "Nobody challenges another clan").Transform, "Box/BtnChallenge");
        Press("ItemChallengeWait(Clone)/SpriteBg/BtnJoin");
        Game.Hand.Tap("ItemInRoom/BtnChat");
        Game.Hand.Type(Ready);
        Game.Hand.Strike(Key.Enter);
        Press("BtnBattle");
        Fight(leader.name!);
        OpenChat();

        FollowIntoRooms(leader);
        ReadLetter();
        ChatSocket.Instance.Close();
    }
}
