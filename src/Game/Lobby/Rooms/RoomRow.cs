using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Rooms;

/// <summary>An open room in the list: its host, and how full its two sides are.</summary>
public sealed class RoomRow : BasePanel
{
    static readonly Color free = Color.Palette["ink"] with { A = 0.6f };

    public Sprite spriteRegion = null!;
    public Label labelName = null!, labelClan = null!, labelPlayer = null!, labelNum = null!;
    /// <summary>A sailor for each place.</summary>
    public Transform gridSailor = null!;
    public SceneObject spriteLock = null!;
    public EventTrigger btnJoin = null!;

    public static RoomPlayer? HostOf(RoomInfo room) => room.players.FindLast(player => !string.IsNullOrEmpty(player.id) && player.id == room.leader);

    public void Show(RoomInfo room, Action<RoomInfo> join)
    {
        var host = HostOf(room)!;
        spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", host.region);
        RoomSeat.ShowName(labelName, labelClan, host);
        labelPlayer.SetText("ROOM_PLAYERS");
        var taken = room.players.Count(static player => player.IsTaken);
        var open = room.players.Count(static player => player.IsFree);
        labelNum.Text = $"{Digits(taken)}/{Digits(taken + open)}";
        for (var i = 0; i < gridSailor.ChildCount; i++)
        {
            var (sailor, player) = (gridSailor.GetChild(i).Object.Get<Sprite>()!, room.players.ElementAtOrDefault(i));
            sailor.Object.Active = player is { IsTaken: true } or { IsFree: true };
            sailor.Color = player is { IsTaken: true } ? SideColors.Of(i < gridSailor.ChildCount / 2) : free;
        }
        spriteLock.Active = !string.IsNullOrEmpty(room.password);
        BtnBindChangeEvent(btnJoin, () => join(room));
    }
}
