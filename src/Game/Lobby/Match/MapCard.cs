using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Lobby.Match;

/// <summary>A battle's map as one of its teams sees it, with its name and what the team is there for.</summary>
public sealed class MapCard : Component
{
    /// <summary>The route's picture is drawn for a map of this size.</summary>
    const float LineSize = 256;

    public Label labelName = null!, labelDesc = null!;
    public Picture textureMap = null!;
    public Sprite mapLine = null!;

    public void Show(MapInfo map, GAME_MODE mode, TEAM_TYPE team)
    {
        labelName.SetText(map.name);
        labelDesc.SetText(FontDB.GetGameModeHint((int)mode, (int)team));
        var (width, height) = (map.minimapSize[2], map.minimapSize[3]);
        var (across, down) = (MathF.Max(1, width / height), MathF.Max(1, height / width));
        textureMap.Size = map.SizeOn(textureMap.Width);
        textureMap.Path = ResourceLoader.loadMiniMapTexture(map.minimap) ?? "";
        var isFirst = team == TEAM_TYPE.TEAM_1;
        // Half a turn is what both flips make; the route turns along.
        if (map.minimaprot[isFirst ? 0 : 1]) textureMap.Transform.LocalEulerAngles = new(0, 0, 180);
        mapLine.Object.Active = mode == GAME_MODE.GM_Escort;
        mapLine.SpriteName = map.minimapLine;
        mapLine.MakePixelPerfect();
        var (wider, taller) = (textureMap.Width / (across * LineSize), textureMap.Height / (down * LineSize));
        mapLine.Size = new(MathF.Ceiling(wider * mapLine.Width), MathF.Ceiling(taller * mapLine.Height));
        // The marks stand in the measure of the sea itself.
        var side = ResourceLoader.MINIMAPST_PATH + map.minimap + (isFirst ? "_1" : "_2");
        if (ResourceLoader.CreateAndInitObject(side, Transform)?.Transform is not { } marks) return;
        (marks.LocalPosition, marks.LocalScale) = (textureMap.Transform.LocalPosition, new(textureMap.Width / width));
    }
}
