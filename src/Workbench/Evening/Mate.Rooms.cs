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
        for (var i = 0; i < RoomSeats; i++) if (Room.gridPlayer.GetChild(i).Child<SceneObject>("ItemInfo") is { Active: true } info && info.Transform.Child<Label>("ItemNC/LabelName").Text == Me.name) return i;
        return -1;
    }

    void Join(string host, bool isLocked)
    {
        SceneObject? row = null;
        Await(() => (row = Room.wrapRoom.boxes.Find(one => one.baseMsg is RoomInfo room && RoomRow.HostOf(room)!.name == host)?.baseBox?.Object) != null, "The room is not on the list");
        row!.Name = "Chosen";
        Press("Chosen/BtnJoin");
        row.Name = "Done";
        if (isLocked) TypePassword("BtnJoin");
        Await(() => Room.itemInRoom.Active, "The room stays shut");
    }

    void ReadLetter()
    {
        var gems = Me.gem;
        Await(() => Me.gem > gems, "No letter came");
        Press("MenuEmail");
        var letter = Game.Hand.Find("TableMail/ItemEG(Clone)").Transform;
        if (letter.Child<Label>("Foot/ItemGiftInfo/TableGift/LabelGift").Text != "1000") throw new InvalidOperationException("The letter does not tell of its diamonds");
        Press("PopEmail(Clone)/SpriteBg/BtnClose");
    }
}
