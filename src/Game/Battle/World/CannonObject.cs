using Tessarn.Game.Battle.Session;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>One weapon mount: its turret turns with the aim, and on the own ship it reloads and remembers what was ordered.</summary>
public sealed class CannonObject
{
    const float TurnTime = 0.2f;

    readonly ViewShipObj ship;
    public readonly Transform trans;
    public readonly CannonProperty property;
    public SubGunObject? subGun;

    /// <summary>The aim lies in the turret's reach and in a firing arc.</summary>
    public bool allowFire;
    /// <summary>An order waits to be carried out.</summary>
    public bool isFire;
    /// <summary>The player hasn't been told yet why his press was refused, if it was.</summary>
    public bool awaitsAnswer;
    /// <summary>It reloads.</summary>
    public bool cd;
    /// <summary>Its aircraft were lost.</summary>
    public bool isDead;
    public string skill = "";
    /// <summary>Steps of reloading left, and in all.</summary>
    public int cdFrame, maxFrame, spAddCooldown;
    public FireRef fireRefuse = FireRef.NONE;
    float rotVel;

    public CannonObject(ViewShipObj ship, Transform trans, CannonProperty property)
    {
        (this.ship, this.trans, this.property) = (ship, trans, property);
        cdFrame = maxFrame = CoolDownFrames;
    }

    public GUN_TYPE GunType => property.GetGunType();
    public int GetGunCount() => property.gun_count;
    public int GetId() => property.id;
    public bool IsSubGun() => property.type == ShipDB.GUN_SUB;
    /// <summary>Torpedoes follow the view, guns the target.</summary>
    public bool UseOrgAng() => property.type == ShipDB.GUN_TORPEDO;
    public bool NeedShowUI() => !IsSubGun() && !property.FiresByItself();
    public float GetCdScale() => cd ? 1 - (float)cdFrame / (maxFrame + spAddCooldown) : 1;
    /// <summary>Whole seconds; a started one counts.</summary>
    public int GetRemaingTime() => (cdFrame + 9) / 10;

    /// <summary>Where the mount is in the simulation, by which shots are judged: the picture may still glide there.</summary>
    public Vector2 GetShipVec2() => Geometry.GunPosition(ship.phyShip, property);

    /// <summary>Aircraft that fly far take twice as long.</summary>
    public int GetPlanSubTime() => skill == ShipDB.SKILL_PLANE_FAR ? 1 : 0;

    /// <summary>Shorter with a good crew.</summary>
    int CoolDownFrames => ship.phyShip.GetReloadFrames(property, GetPlanSubTime() > 0);

    public void UpdateCdFrame()
    {
        if (IsSubGun() || !cd || --cdFrame > 0) return;
        if (GunType != GUN_TYPE.GUN_PLANE) AudioTools.Instance.PlaySE("Ship_Reload");
        ResetCd();
    }

    public void ResetCd()
    {
        (cd, isDead, spAddCooldown) = (false, false, 0);
        cdFrame = maxFrame = CoolDownFrames;
    }

    /// <summary>Takes over what the server says is left.</summary>
    public void SetCD(int frames)
    {
        if (frames == 0) ResetCd();
        else (cd, cdFrame, maxFrame) = (true, frames, Math.Max(maxFrame, frames));
    }

    public void AddCooldown(uint frames)
    {
        spAddCooldown = (int)frames;
        cdFrame += (int)frames;
    }

    public void Reset() => isDead = allowFire = isFire = awaitsAnswer = false;

    /// <summary>Where the turret turns in this frame. An aim beyond its reach folds back towards its rest.</summary>
    float GetTargetRotation(float shipRot, float aim, out bool outLimit)
    {
        var rest = MathSP.ClampDegree(shipRot - property.default_ang);
        var goal = MathSP.ClampDegree(aim);
        var away = MathSP.DegreeDistance(rest, goal);
        outLimit = away > property.limit_rot;
        if (outLimit) goal = rest - away * MathSP.DegreeDistance180(rest + 180, goal) / (180 - MathSP.ClampDegree(property.limit_rot));

        var now = trans.EulerAngles.Y;
        var turn = MathSP.ClampDegree(goal - now);
        if (turn > 180) turn -= 360;
        return MathSP.SmoothDamp(now, now + turn, ref rotVel, TurnTime, Stage.Current.Clock.Delta);
    }

    /// <summary>Turns the turret. The own ship's knows then whether it can fire there.</summary>
    public void UpdateCannonTrans(float shipRot, float aim, bool isSelf)
    {
        trans.EulerAngles = new(0, GetTargetRotation(shipRot, aim, out var outLimit), 0);
        if (!isSelf) return;
        allowFire = !outLimit && CheckInRange(MathSP.DegreeDistance180(shipRot, MathSP.ClampDegree(aim)));
        fireRefuse = cd && !IsSubGun() ? FireRef.CD
            : !allowFire && property.type == ShipDB.GUN_TORPEDO ? FireRef.ANGLE
            : IsSubGun() && subGun?.IsCoolDown() == true ? FireRef.OH
            : FireRef.NONE;
    }

    /// <param name="useAng">The aim from the bow, clockwise.</param>
    public bool CheckInRange(float useAng) => property.Bears(useAng);

    /// <summary>The button of this weapon was pressed.</summary>
    public bool Fire(string p_skill)
    {
        if (property.FiresByItself()) return false;
        (skill, awaitsAnswer) = (p_skill, true);
        if (!allowFire || cd && !IsSubGun()) return false;
        isFire = true;
        if (subGun != null) subGun.needFire = true;
        return true;
    }

    public void FireStop() { if (subGun != null) subGun.needFire = false; }

    /// <summary>Takes the order of a main mount, and answers whether it fires in this step: the aim may have left its reach since.</summary>
    public bool TakeOrder()
    {
        var isOrdered = isFire;
        isFire = false;
        return isOrdered && allowFire;
    }

    /// <summary>Takes the answer to a press: why it was refused. Each is given once.</summary>
    public FireRef TakeRefusal()
    {
        if (!awaitsAnswer) return FireRef.NONE;
        awaitsAnswer = false;
        return fireRefuse;
    }

    /// <summary>Lets the heat of the secondary guns decide whether this one shoots.</summary>
    /// <param name="followsVolley">Goes along with what they decided last.</param>
    public PB_TN_FireCmd? ShootSecondary(bool followsVolley)
    {
        if (!allowFire || subGun == null) return null;
        if (!followsVolley) subGun.Fire();
        return subGun.isFire ? Shoot() : null;
    }

    /// <summary>Lets the shot go: the mount reloads from now on.</summary>
    public PB_TN_FireCmd Shoot()
    {
        var cmd = new PB_TN_FireCmd { gun_id = (uint)property.id, type = GunType, ang = ViewShipObj.CommandAngle(trans.EulerAngles.Y) };
        if (GunType == GUN_TYPE.GUN_PLANE) cmd.sub_type = (uint)GetPlanSubTime();
        cd = true;
        cdFrame = maxFrame = CoolDownFrames;
        return cmd;
    }
}
