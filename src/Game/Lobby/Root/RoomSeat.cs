using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Root;

/// <summary>A place in a room: free, shut, or somebody's.</summary>
public sealed class RoomSeat : Component
{
    const string OPEN_STATUS_LOGO = "team_logo_open", CLOSE_STATUS_LOGO = "team_logo_close",
        OPEN_STATUS_BG = "team_player_open", CLOSE_STATUS_BG = "team_player_close",
        OTHER_PLAYER_BG = "team_player_other", SELF_PLAYER_BG = "team_player_you";
    const float DropTime = 0.2f, DropHeight = 70;

    public Sprite spriteStatus = null!, spriteRegion = null!;
    public Label labelName = null!, labelClan = null!;
    public SceneObject itemInfo = null!, spriteHost = null!;
    /// <summary>The dashes around a free place.</summary>
    public SceneObject spriteFree = null!;
    public EventTrigger btnOption = null!;
    /// <summary>Who sat here when the seat was last drawn; null before that.</summary>
    string? seated;

    public void Show(RoomPlayer player, bool isHost)
    {
        if (!Enum.IsDefined((RoomPlayerStatus)player.status)) return;
        var isSelf = player.IsTaken && player.id == GameCore.Instance.pd!.id;
        var taken = isSelf ? SELF_PLAYER_BG : OTHER_PLAYER_BG;
        Object.Get<Sprite>()!.SpriteName = player.IsFree ? OPEN_STATUS_BG : player.IsTaken ? taken : CLOSE_STATUS_BG;
        spriteFree.Active = player.IsFree;
        spriteStatus.Object.Active = !player.IsTaken;
        spriteStatus.SpriteName = player.IsFree ? OPEN_STATUS_LOGO : CLOSE_STATUS_LOGO;
        itemInfo.Active = player.IsTaken;
        if (player.IsTaken)
        {
            spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", player.region);
            ShowName(labelName, labelClan, player);
            labelName.Color = isSelf ? SideColors.Self : Color.White;
            spriteHost.Active = isHost;
            if (seated != null && seated != player.id) Drop();
        }
        seated = player.IsTaken ? player.id : "";
    }

    public static void ShowName(Label name, Label clan, RoomPlayer player)
    {
        name.Text = TextTool.Instance.Filter(player.name, out _);
        var isAlone = string.IsNullOrEmpty(player.clan) || string.IsNullOrEmpty(player.clanName);
        BasePanel.ShowNC(clan.Transform, name.Transform, TextTool.Instance.Filter(player.clanName, out _), isAlone);
    }

    /// <summary>Who comes in drops into the seat.</summary>
    void Drop()
    {
        itemInfo.Transform.LocalPosition = new(0, DropHeight, 0);
        TweenPosition.Begin(itemInfo, DropTime, Vector3.Zero, Easing.EaseOut);
    }
}
