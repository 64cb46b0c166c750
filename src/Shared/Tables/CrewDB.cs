namespace Tessarn.Shared.Tables;

/// <summary>The crew cards by key, in the table's order.</summary>
public static class CrewDB
{
    public static Dictionary<string, CrewArchives> crewDic = [];

    public static void Init() => crewDic = ResourceLoader.LoadConfig<Dictionary<string, CrewArchives>>("crew");
}

public class CrewArchives
{
    /// <summary>Nothing goes by it.</summary>
    public int use;
    public int series;
    public string name = "";
    public int man_id, color, level;
    /// <summary>Nothing goes by it.</summary>
    public string ship = "";
    public ArchivesProp prop = new();

    public int GetViewLevel() => level + 1;
    public int GetViewType() => color + 1;
}

/// <summary>A card's bonuses in points. What one is worth in battle differs from kind to kind.</summary>
public class ArchivesProp
{
    public int gun_reload, subgun_reload, torpedo_reload, plane_reload, gun_defense, subgun_defense, torpedo_defense, plane_defense, repair, speed;

    /// <summary>Adds the bonuses, as every screen shows them, to ten sums in the fields' order.</summary>
    public void AddUpProp(List<int> values)
    {
        ReadOnlySpan<int> own =
        [
            gun_reload, subgun_reload, torpedo_reload, plane_reload,
            gun_defense, subgun_defense, torpedo_defense, plane_defense, repair, speed,
        ];
        for (var i = 0; i < own.Length; i++)
            if (own[i] > 0) values[i] += own[i] * GameConfig.CREW_PROP_UP_COEFFICIENT;
    }
}
