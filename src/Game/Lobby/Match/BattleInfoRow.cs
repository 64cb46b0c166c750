using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Match;

/// <summary>A captain on the poster, with the ship that sails. It is drawn for the left side; the other side's is its mirror image.</summary>
public sealed class BattleInfoRow : Component
{
    public Sprite spriteBg = null!, spriteShip = null!, spriteType = null!, spriteLv = null!, spriteWifi = null!, spriteVoice = null!,
        spriteRegion = null!;
    public Transform tableScore = null!;
    public Label labelShipName = null!, labelName = null!, labelClan = null!;
    ResultData? data;
    bool isOwnSide;

    /// <param name="row">Null for a seat that nobody has.</param>
    public void Fill(ResultData? row, bool isOwnSide)
    {
        (data, this.isOwnSide) = (row, isOwnSide);
        spriteBg.SpriteName = row is { isSelf: true } ? "list_player_self" : isOwnSide ? "list_player_blue" : "list_player_red";
        tableScore.Object.Active = row != null;
        if (!isOwnSide) Mirror(Transform);
        if (row == null) return;
        (spriteShip.SpriteName, spriteType.SpriteName) = (BasePanel.ShipImg(row.shipId), row.type);
        labelShipName.SetText(BasePanel.ShipName(row.shipId));
        spriteLv.SpriteName = BasePanel.ShipLvImage(row.shipId, row.shipLv);
        spriteRegion.SpriteName = row.country;
        (labelName.Text, labelName.Color) = (row.name, row.isSelf ? SideColors.Self : SideColors.Of(isOwnSide));
        BasePanel.ShowNC(labelClan.Transform, labelName.Transform, row.legion, string.IsNullOrEmpty(row.legion));
        ShowMarks();
    }

    /// <summary>Whose link is broken, and whom the own side can hear.</summary>
    public void ShowMarks()
    {
        if (data is not { pShip: var ship }) return;
        var voice = isOwnSide && !ship.disconnect ? ship.playerVoice : null;
        spriteWifi.Object.Active = ship.disconnect;
        spriteVoice.Object.Active = voice is { speak: true } or { hear: true };
        spriteVoice.SpriteName = voice is { speak: true } ? "logo_speak" : "logo_hear";
    }

    static void Mirror(Transform at)
    {
        foreach (var child in at.Children)
        {
            child.LocalPosition = child.LocalPosition with { X = -child.LocalPosition.X };
            if (child.Object.Get<Label>() is { Align: not Align.Center } label) label.Align = label.Align == Align.Left ? Align.Right : Align.Left;
            Mirror(child);
        }
        if (at.Object.Get<Sprite>() is { Name: "SpriteBg" or "SpriteShip" or "SpriteType" } sprite) sprite.FlipX = true;
    }
}
