using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Chat;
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

    /// <summary>The other half of <see cref="Host.SpendTimeTogether"/>, with the same numbers.</summary>
    public void Accompany(string clanName)
    {
        // 1. Comes into the legion.
        OpenChat();
        LeaveLegion();
        FindLegion(clanName);
        Press(Legion + "ClanRequestJoinBtn", Yes);
        Await(() => Me.clanName == clanName, "Nobody lets the second player in");
        // The tab is built anew for the new legion.
        Game.Play(2);
        Press("RequestBtn");
        var ships = Game.Stage.FindAny<SelectRequestPop>()!.gridSR.Transform.Children;
        var ship = ships.First(static row => row.Child<Label>("LabelShipName").Text == Wanted);
        PressIn(ship, $"GridProp/{Part}/BtnChoose");
        var wish = SeekBox<N_RequestBox>(static box => box.rawData!.id == Id, "The own wish does not show");
        Say(Joined);

        // 2. Gets the parts that he has asked for.
        Await(() => !wish.receivedLabel.Text.StartsWith('0'), "Nobody gives parts");
        Say(Thanks + wish.receivedLabel.Text);

        // 3. Sails with the team.
        var leader = Hear(Host.Aboard).Line;
        var team = SeekBox<N_TeamBattleBox>(box => box.CheckInTeam(leader.id!) && box.AllowJoin(), "No team gathers");
        PressIn(team.Transform, "Box/GridBtn/JoinBtn");
        ChooseAnotherShip();
        Fight(leader.name!);
        // What the chat brought is told at home.
        Game.Play(2);
        Press("PopReceive(Clone)/SpriteBg/Front/BtnClose");
        OpenChat();

        // 4. Joins the challenge from the chat, and is at home when its battle begins.
        var challenge = SeekBox<N_ChallengeBox>(static box => box.rawData is AskLegionMsg { status: (int)ChallengeBoxStatus.create },
            "Nobody challenges another clan");
        PressIn(challenge.Transform, "Box/BtnChallenge");
        Press("ItemChallengeWait(Clone)/SpriteBg/BtnJoin");
        Game.Hand.Tap("ItemInRoom/BtnChat");
        Game.Hand.Type(Ready);
        Game.Hand.Strike(Key.Enter);
        Press("BtnBattle");
        Fight(leader.name!);
        OpenChat();

        // 5. Comes into the rooms.
        FollowIntoRooms(leader);
        // 6. A letter comes.
        ReadLetter();
        Leave();
    }
}
