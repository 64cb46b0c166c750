/*
 * Takes the second player through the last stages of the evening: into the first player's locked
 * room, later into an open one, and on to a letter. Accompany calls FollowIntoRooms and then
 * ReadLetter. The two players run in separate processes, so the steps keep pace by waiting for
 * what the room shows and for agreed chat lines.
 */
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Rooms;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Evening;

sealed partial class Mate
{
    public const string Seated = "I sit in place ", Answer = "Aye!", Away = "Off to the shop";

    void FollowIntoRooms(ChatMsg leader)
    {
        Game.Play(2);
        Press("BtnGlory", "GridTitle/Rooms");
        // Sent out once.
        Join(leader.name!, isLocked: true);
        SayInRoom(Joined);
        Await(() => !Room.itemInRoom.Active, "Nobody sends the second player out");
        Join(leader.name!, isLocked: true);
        // Places count from 0, so of ten the upper half is 5 to 9. While no place shows the own
        // name, Place gives -1 and the wait goes on.
        Await(() => Place() >= RoomSeats / 2, "Nobody moves the second player");
        SayInRoom(Seated + Place());
        HearInRoom(Host.Aboard);
        SayInRoom(Answer);
        Fight(leader.name!);

        Game.Play(2);
        Press("BtnGlory", "GridTitle/Rooms");
        Join(leader.name!, isLocked: false);
        SayInRoom(Away);
        Press("BtnShop");
        Fight(leader.name!);
    }

    const int RoomSeats = 10;

    int Place()
    {
        // The fallback is -1 because 0 is a real place.
        return Enumerable.Range(0, RoomSeats).FirstOrDefault(IsMine, -1);

        bool IsMine(int place) => Room.gridPlayer.GetChild(place).Child<SceneObject>("ItemInfo") is { Active: true } captain
            && captain.Transform.Child<Label>("ItemNC/LabelName").Text == Me.name;
    }

    void Join(string host, bool isLocked)
    {
        var row = Seek(() => Room.wrapRoom.boxes.Find(one => one.baseMsg is RoomInfo room && RoomRow.HostOf(room)!.name == host)?.baseBox?.Object,
            "The room is not on the list");
        // Press goes by path, so the row found gets a name of its own. It loses that name after
        // the press, or a later Join could hit this old row.
        row.Name = "Chosen";
        Press("Chosen/BtnJoin");
        row.Name = "Done";
        if (isLocked) TypePassword("BtnJoin");
        Await(() => Room.itemInRoom.Active, "The room stays shut");
    }

    void ReadLetter()
    {
        // Taken before the wait, because the letter is noticed by the gems growing past this
        // number.
        var gems = Me.gem;
        Await(() => Me.gem > gems, "No letter came");
        Press("MenuEmail");
        Need(Read("TableMail/ItemEG(Clone)/Foot/ItemGiftInfo/TableGift/LabelGift") == "1000", "The letter does not tell of its diamonds");
        Press("PopEmail(Clone)/SpriteBg/BtnClose");
    }
}
