using System.Diagnostics;
using Tessarn.Game.Ui.Windows;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Evening;

// Custom rooms and letters.
sealed partial class Host
{
    /// <summary>
    /// Opens a locked room, sends the second player out and lets him in again, has him change sides, and sails with him; then once more while he
    /// looks at the shop.
    /// </summary>
    void MeetInRooms(ChatMsg mate)
    {
        Press("BtnGlory", "GridTitle/Rooms", "BtnPassword", "BtnCreate");
        TypePassword("BtnCreate");
        HearInRoom(Mate.Joined);
        Order(mate, "BtnKick");
        var moved = Stopwatch.GetTimestamp();
        Order(mate, "BtnChange");
        Tell("a change in the room", moved, HearInRoom(Mate.Seated));
        SayInRoom(Aboard);
        HearInRoom(Mate.Answer);
        Press("ItemInRoom/BtnBattle");
        Fight(mate.name!, endBattle);
        Console.WriteLine("sailed from a locked room, one on each side");

        Game.Play(2);
        Press("BtnGlory", "GridTitle/Rooms", "BtnPassword", "BtnCreate");
        HearInRoom(Mate.Away);
        Order(mate, "BtnChange");
        Press("ItemInRoom/BtnBattle");
        Fight(mate.name!, endBattle);
        Console.WriteLine("and from another, while the second player looked at the shop");
    }

    void Order(ChatMsg mate, string button)
    {
        var seat = Seat(mate.id!);
        Press(seat + "/BtnOption", $"{seat}/ItemRoomPlayerOption/GridChoose/{button}");
    }

    /// <summary>Where somebody sits, as soon as he does.</summary>
    string Seat(string player)
    {
        var place = -1;
        Await(() => (place = harbour().World.Rooms.Find(Me.roomId!)!.places.FindIndex(one => one.id == player)) >= 0, "Nobody comes into the room");
        // The notice has its way to the screen before it.
        Await(() => Room.gridPlayer.GetChild(place).Child<Engine.Scenes.SceneObject>("ItemInfo").Active, "The room does not show who came");
        return "ItemInRoom/GridPlayer/" + place;
    }

    void WriteLetter(ChatMsg mate)
    {
        Game.Play(2);
        ClanWindowMag.inst!.OpenWindow(ClanWindowType.Player, mate.id!);
        Game.Play(1);
        Press("Keys/EmailBtn", "PopGiveGifts(Clone)/SpriteBg/Field");
        Game.Hand.Type("Fair winds!");
        Press("ItemNoGift/BtnGift", "PopGiftGem(Clone)/SpriteBg/BtnUp", "PopGiftGem(Clone)/SpriteBg/BtnConfirm");
        Press("PopGiveGifts(Clone)/SpriteBg/BtnSend");
        Agree("sent a letter with diamonds");
    }
}
