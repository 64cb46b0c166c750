using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>A torpedo that runs: it keeps the heading of its launch while it follows its track.</summary>
public sealed class ViewTorpedoObj : BaseObject
{
    const float ThrownFrom = 2;

    public readonly PhysicsTorpedoObj physicsTorpedo;
    SceneObject? torpedoTrans;

    /// <param name="ang">Radians as a command carries them.</param>
    public ViewTorpedoObj(PhysicsTorpedoObj pobj, Vector2 place, float ang, bool isFriend)
    {
        (id, physicsTorpedo) = (pobj.id, pobj);
        var heading = Angles.FromEuler(new(0, 360 - MathSP.RadianToDegree(ang), 0));
        torpedoTrans = PrefabManager.instance?.Create(isFriend ? "torpedoFriend" : "torpedo", new(place.X, ThrownFrom, place.Y), heading);
    }

    public void Update()
    {
        if (!torpedoTrans.IsAlive()) return;
        var at = torpedoTrans.Transform;
        var pose = new Vector3(at.Position.X, at.Position.Z, MathSP.DegreeToRadian(at.EulerAngles.Y));
        pose = MathSP.SmoothPosRotFrame(physicsTorpedo.shipPosQueue, pose, ref smoothCount, ref smoothTime, ref smoothPRdis, "");
        at.Position = new(pose.X, 0, pose.Y);
    }

    public void Dis()
    {
        PrefabManager.instance?.Destory(torpedoTrans);
        torpedoTrans = null;
    }
}
