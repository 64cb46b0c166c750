namespace Tessarn.Game.Services;

/// <summary>Which flag stands for a region: some editions show fewer.</summary>
public static class FlagPictures
{
    extension(GameConfig)
    {
        /// <summary>The picture that shows a region's flag.</summary>
        public static string FlagUIFilter(string atlasName, string name)
        {
            if (atlasName != "Flag" || !GameConfig.FLAG_FILTER || ShipOutsideDB.shipOutside is not { } table) return name;
            if (table.cuRegion.Contains("cu_" + name)) return "cu_" + name;
            if (!table.region.TryGetValue(name, out var region)) return name;
            return region.zone != 0 ? "cu_" + region.zone : "BC";
        }
    }
}
