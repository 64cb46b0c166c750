using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>Fetches sheets ahead, and gives back the memory of those that nobody sees any more. One that shows again comes by itself.</summary>
public static class AtlasResource
{
    /// <summary>Puts a sheet in its place now, so that the first widget that shows it doesn't hold up the frame.</summary>
    public static void Load(string atlas) => Stage.Current.Interface.Pictures.Sprite(atlas, "");

    /// <summary>Keeps the sheets of all sprites that hang in a panel, shown or faded out.</summary>
    public static void UnloadUnusedResource()
    {
        var tree = Stage.Current.Interface;
        var used = tree.Panels.SelectMany(static p => p.Widgets).OfType<Sprite>().Select(static s => s.Atlas).ToHashSet();
        foreach (var atlas in tree.Pictures.LoadedSheets.Where(a => !used.Contains(a)).ToList())
        {
            tree.Pictures.Release(atlas);
            Outlog.Debug("UnloadTexture...... " + atlas);
        }
    }
}

public sealed class AtlasMgr : KVSingleton<AtlasMgr>
{
    /// <summary>The scene before is gone with all that it showed.</summary>
    public void ClearAtlas() => AtlasResource.UnloadUnusedResource();
}
