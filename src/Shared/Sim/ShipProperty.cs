using Tessarn.Engine.Widgets;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

/// <summary>What a ship and its captain bring into a battle: the server's figures and the ship's own table.</summary>
public sealed class ShipProperty
{
    /// <summary>Secondary guns fire at this pace in every ship.</summary>
    const float SubGunReload = 2;

    public readonly string nickName, country, legion;
    public readonly int shipId, hp, repair, repairCount, shipLv, userLv, trophy, arenaLv;
    public readonly int damage, subGunDamage, torpedoDamage;
    public readonly float drag = 1, angularDrag = 2;
    /// <summary>Width and length of the hull.</summary>
    public readonly Vector2 size;
    public readonly float bulletSpeedX = 150, bulletSpeedY = 22.5f;
    public readonly float defaultAttackRange = 400, maxAttackRange = 2000;
    public readonly float coolDown, torpedo_acc;
    /// <summary>The ship is a submarine.</summary>
    public readonly bool dives;
    /// <summary>Seconds under water.</summary>
    public readonly int oxygen;
    public readonly PB_TN_SC_CrewData crewData;
    public readonly ShipBasePro basePro;

    /// <summary>The ship's weapon mounts, with their reload times.</summary>
    public List<CannonProperty> cannons => basePro.guns;

    /// <exception cref="InvalidDataException">The ship is in no table.</exception>
    public ShipProperty(PB_TN_SC_StaticPlayerInfo info)
    {
        var (user, ship) = (info.user_data, info.ship_data);
        basePro = ShipDB.GetBaseProById((int)ship.ship_id) ?? throw new InvalidDataException($"There is no ship {ship.ship_id}");
        crewData = info.crew_data;
        nickName = Markup.Strip(user.nickname);
        country = GameConfig.GAME_CONFIG_MODE == GameConfigMode.REVIEW ? "BC" : user.country;
        legion = Markup.Strip(user.legion_name);
        repairCount = user.repair;
        userLv = user.level;
        trophy = user.trophy;
        arenaLv = (int)user.arena_level;
        shipId = (int)ship.ship_id;
        hp = (int)ship.hp;
        repair = (int)ship.repair;
        shipLv = (int)ship.level;
        oxygen = (int)ship.oxygen;
        damage = (int)ship.damage;
        subGunDamage = (int)ship.sub_damage;
        torpedoDamage = (int)ship.torpedo_damage;
        dives = HasSkill(basePro.weapon, ShipDB.SKILL_DIVE);
        size = new(basePro.width, basePro.length);
        coolDown = ship.reload;
        torpedo_acc = ship.torpedo_speed;
        foreach (var gun in cannons)
            gun.coolDown = gun.type switch
            {
                ShipDB.GUN_TORPEDO => ship.torpedo_reload,
                ShipDB.GUN_PLANE => ship.plane_reload,
                ShipDB.GUN_SUB => SubGunReload,
                _ => coolDown,
            };
    }

    public static bool CheckHasPlaneSkill(Weapon weapon) => HasSkill(weapon, ShipDB.SKILL_PLANE_NEAR) || HasSkill(weapon, ShipDB.SKILL_PLANE_FAR);
    public static bool HasSkill(Weapon weapon, string skill) => weapon.first == skill || weapon.second == skill || weapon.third == skill;
}
