/*
 * Collects each frame the bearings of hostile torpedoes whose course meets the living own ship,
 * moves the torpedo twins on, and hands the bearings to the HUD. Warn then picks the looping
 * sound. It shares warningSe and warningName with StopTorpedoWarning, and the two fields must
 * change together, because the name decides whether a loop is started again.
 */
using Tessarn.Engine.Sound;
using Tessarn.Game.Services;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>What comes at the own ship: marks around it, and a sound.</summary>
partial class ViewWorld
{
    /// <summary>Bearings of what comes, kept to be filled anew each frame.</summary>
    readonly List<float> threats = [];
    SoundSource? warningSe;
    string warningName = "";

    float BearingOf(Vector2 place, PhysicsShipObj own) => MathSP.VectorAngle(follow.GetCameraPlaneForward(), place - own.GetPos());

    void UpdateTorpedosObj(PhysicsShipObj own)
    {
        threats.Clear();
        var isNear = false;
        foreach (var torpedo in torpedosObj)
        {
            var twin = torpedo.physicsTorpedo;
            if (twin.fireTeamId != own.team && own.state == ObjectState.ALIVE && RunsAt(twin, own) is { } share)
            {
                threats.Add(BearingOf(twin.GetPos(), own));
                // The share is a part of TorpedoDangerDis: 0.4 lies in the nearer half and makes
                // the whole warning near, 0.7 does not.
                isNear |= share <= 0.5f;
            }
            torpedo.Update();
        }
        // Leaving only here keeps the torpedoes moving after the battle has ended.
        if (isGameOver) return;
        hud.ShowTorpedoes(threats);
        Warn(threats.Count == 0 ? "" : isNear ? "warningNear" : "warning");
    }

    void Warn(string wanted)
    {
        if (wanted == warningName) return;
        EndLoop(ref warningSe);
        if (wanted != "") warningSe = AudioTools.Instance.PlaySE(wanted, camera.Object, 0, true);
        // Without a source the name stays empty, so the next frame asks for the sound again.
        warningName = warningSe != null ? wanted : "";
    }

    static void EndLoop(ref SoundSource? sound)
    {
        if (sound.IsAlive()) sound.Loop = false;
        sound = null;
    }

    /// <summary>How far along its danger line the ship lies, when it does.</summary>
    static float? RunsAt(PhysicsTorpedoObj torpedo, PhysicsShipObj own)
    {
        var (velocity, to) = (torpedo.box2d.GetLinearVelocity(), own.GetPos() - torpedo.GetPos());
        // A torpedo at rest has no direction to normalize, and a dot product of zero or less means
        // the ship is abeam or already passed.
        if (to.Length() >= GameConfig.TorpedoDangerDis || velocity.LengthSquared() < 1e-10f || Vector2.Dot(to, velocity) <= 0) return null;
        var end = torpedo.GetPos() + Vector2.Normalize(velocity) * GameConfig.TorpedoDangerDis;
        return XBox2D.FirstOn(torpedo.GetPos(), end, hit => hit.Owner == own)?.Fraction;
    }

    void StopTorpedoWarning()
    {
        EndLoop(ref warningSe);
        warningName = "";
        hud.EndWarnings();
        foreach (var torpedo in torpedosObj) torpedo.Dis();
        torpedosObj.Clear();
    }
}
