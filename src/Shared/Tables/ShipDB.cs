namespace Tessarn.Shared.Tables;

/// <summary>The ships with their weapon mounts, and the battle maps.</summary>
public static class ShipDB
{
    public const string BATTLESHIP = "BB", CRUISER = "CA", DESTROYER = "DD", AIRCRAFT = "CV", SUBMARINE = "SS";

    public const string GUN_CANNON = "cannon", GUN_TORPEDO = "torpedo", GUN_FIGHTER = "ft", GUN_AP = "ap", GUN_SUB = "sub_gun",
        GUN_BURN = "burn", GUN_PLANE = "plane", GUN_ANTIAIR = "air_gun", GUN_ANTISUBMARINE = "depth_bomb";

    public const string SKILL_CANNON = "cannon", SKILL_SUB = "sub_gun", SKILL_TORPEDO = "torpedo", SKILL_PLANE_NEAR = "plane_near",
        SKILL_PLANE_FAR = "plane_far", SKILL_DIVE = "dive", PASSIVE_AIR_GUN = "air_gun", PASSIVE_DEPTH_BOMB = "depth_bomb";

    /// <summary>The mounts that a fire button orders. It bears their name, but aircraft have two: for near and for far.</summary>
    public static string MountOf(string skill) => skill is SKILL_PLANE_NEAR or SKILL_PLANE_FAR ? GUN_PLANE : skill;

    /// <summary>The last two of the table are no ships of the lobby: the one that is escorted, and the airport.</summary>
    public const int Payload = 100, Airport = 200;

    /// <summary>In table order: a lobby ship's place is its id.</summary>
    public static List<ShipBasePro> pros = [];
    public static int LobbyShips => Math.Max(0, pros.Count - 2);
    public static List<MapInfo> maps = [];

    /// <summary>Always from the built-in resources: every client of a battle must hold the same ships and walls.</summary>
    public static void Init()
    {
        var ships = JSON.toClass<List<ShipBasePro>>(ResourceLoader.loadText("shipConfig/newShip")!);
        foreach (var ship in ships) ship.Init();
        pros = ships;
        maps = JSON.Load(ResourceLoader.loadText("shipConfig/mapConfig")!)["maps"]!.Make<List<MapInfo>>();
    }

    public static MapInfo? GetMapInfo(int id) => maps.Find(m => m.id == id);

    /// <summary>A copy whose weapons a battle may change. The lists of figures stay the table's own.</summary>
    public static ShipBasePro? GetBaseProById(int id) => pros.Find(p => p.ship_id == id) is not { } ship ? null : ship with
    {
        weapon = ship.weapon with { passive = [.. ship.weapon.passive] },
        guns = [.. ship.guns.Select(static gun => gun with { })],
    };
}

public record ShipBasePro
{
    public int ship_id;
    public string name = "";
    public int quality, max_level, std_level, unlock_level;
    public float speed, sonar;
    public string ship_type = "";
    /// <summary>Seconds. For a carrier the reload and damage of its aircraft.</summary>
    public int reload;
    /// <summary>Seconds that a full repair takes.</summary>
    public int repair;
    public int torpedo_reload, torpedo_speed, plane_id;
    /// <summary>
    /// Damage a second of the first weapon (mDPS), of the second one (sDPS) and of both together (DPS), as the ship's sheet shows it.
    /// They follow from what battles go by, so a row needn't give them: a figure that it gives holds while it is right to a hundredth.
    /// Older rows have theirs from damage that wasn't rounded yet, and players know them.
    /// </summary>
    public List<int> DPS = [], mDPS = [], sDPS = [];
    /// <summary>Like all lists up to PR they are indexed by the ship's level; entry 0 is the ship that is not built.</summary>
    public List<int> hp = [], damage = [], sub_damage = [], torpedo_damage = [];
    /// <summary>Nothing goes by it: defence is df.</summary>
    public List<int> allDF = [];
    public List<int> df = [], PR = [];
    /// <summary>Names of the four parts: armour, main guns, secondary guns, defence.</summary>
    public List<string> part = [];
    public Weapon weapon = new();
    public float width, length, height, rollAng;
    public List<float> pitchUp = [], pitchDown = [];
    public List<CannonProperty> guns = [];
    /// <summary>Nothing goes by it: secondary guns stand among the others.</summary>
    public List<SubGunPro> sub_guns = [];

    /// <summary>Works out what follows from the row.</summary>
    public void Init()
    {
        foreach (var gun in guns) gun.Init();
        // Aircraft do the same near and far, and a dive does none.
        string[] skills = [.. weapon.Skills.Except([ShipDB.SKILL_PLANE_FAR, ShipDB.SKILL_DIVE])];
        mDPS = Shown(mDPS, skills.ElementAtOrDefault(0));
        sDPS = Shown(sDPS, skills.ElementAtOrDefault(1));
        DPS = [.. mDPS.Zip(sDPS, static (first, second) => first + second)];
    }

    List<int> Shown(List<int> given, string? skill) => [.. hp.Select((_, level) =>
    {
        var (exact, told) = (DamagePerSecond(skill, level), given.ElementAtOrDefault(level));
        return MathF.Abs(told - exact) <= exact / 100 ? told : (int)MathF.Round(exact);
    })];

    float DamagePerSecond(string? skill, int level) => skill switch
    {
        null => 0,
        ShipDB.SKILL_TORPEDO => torpedo_damage.ElementAtOrDefault(level) * Barrels(ShipDB.GUN_TORPEDO) / (float)torpedo_reload,
        // Only some of them reach the same side.
        ShipDB.SKILL_SUB => sub_damage.ElementAtOrDefault(level) * Math.Min(Barrels(ShipDB.GUN_SUB), 3),
        _ => damage.ElementAtOrDefault(level) * Barrels(ShipDB.MountOf(skill)) / (float)reload,
    };

    int Barrels(string mount) => guns.Where(gun => gun.type == mount).Sum(static gun => gun.gun_count);
}

/// <summary>One weapon mount. Angles count counter-clockwise from the bow, in degrees: 90 is the port beam.</summary>
public record CannonProperty
{
    public float coolDown;
    /// <summary>The rest direction and how far the mount turns from it.</summary>
    public List<float> rotate = [];
    /// <summary>Firing arcs as pairs of centre and half-width.</summary>
    public List<float> range = [];
    public List<float> pos = [], muzzle_pos = [];
    public int gun_count;
    public float gun_dis;
    /// <summary>The mount's name in the ship model.</summary>
    public string name = "";
    public string type = "";
    public int id;
    public bool flip;

    public Vector3 gunPos { get; private set; }
    /// <summary>From the mount to the mouth of its middle barrel: right, up, forward.</summary>
    public Vector3 gunMuzzlePos { get; private set; }
    public List<Vector2> ranges { get; private set; } = [];
    public float default_ang { get; private set; }
    public float limit_rot { get; private set; } = 135;

    public void Init()
    {
        gunPos = new(pos[0], pos[1], pos[2]);
        if (type is ShipDB.GUN_PLANE or ShipDB.GUN_ANTIAIR or ShipDB.GUN_ANTISUBMARINE)
        {
            gunMuzzlePos = Vector3.Zero;
            default_ang = 0;
            limit_rot = 180;
            ranges = [new(0, 180)];
            return;
        }
        gunMuzzlePos = new(muzzle_pos[0], muzzle_pos[1], muzzle_pos[2]);
        default_ang = rotate[0];
        limit_rot = rotate[1];
        ranges = [.. range.Chunk(2).Select(static arc => new Vector2(arc[0], arc[1]))];
    }

    /// <summary>Whether the mount may fire this way, in degrees from the bow, clockwise.</summary>
    public bool Bears(float angle)
    {
        foreach (var arc in ranges) if (MathSP.DegreeDistance(-arc.X, angle) <= arc.Y) return true;
        return false;
    }
}

/// <summary>The skills behind a ship's three fire buttons, and those that work by themselves.</summary>
public record Weapon
{
    public string first = "", second = "", third = "";
    public List<string> passive = [];

    /// <summary>Those of the buttons that the ship has.</summary>
    public IEnumerable<string> Skills => new[] { first, second, third }.Where(static skill => skill != "");
}

public class SubGunPro
{
    public int id;
    public List<float> pos = [];
    public Vector3 gunPos { get; private set; }

    public void Init() => gunPos = new(pos[0], pos[1], pos[2]);
}

public class MapInfo
{
    public int id;
    public string name = "", svg = "", minimap = "";
    /// <summary>Whether the small map is turned round for team 1 and for team 2.</summary>
    public bool[] minimaprot = [];
    /// <summary>Width and height of the picture, then of the sea that it covers.</summary>
    public float[] minimapSize = [];
    /// <summary>The picture of the escort's route.</summary>
    public string minimapLine = "";
    /// <summary>Nothing goes by these: UNLOCK_MAPS of the game table says who plays on the map.</summary>
    public int usable, level;
    public string mode = "";

    /// <summary>How large the map's picture is on a square card: one that isn't square is drawn smaller, so that its long side has room.</summary>
    public Vector2 SizeOn(float card)
    {
        const float LongMapShare = 0.8f;
        var (width, height) = (minimapSize[2], minimapSize[3]);
        return width == height ? new(card)
            : new(MathF.Floor(MathF.Max(1, width / height) * card * LongMapShare), MathF.Floor(MathF.Max(1, height / width) * card * LongMapShare));
    }
}
