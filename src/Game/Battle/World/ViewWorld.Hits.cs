using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// What shells and bombs strike is for the servers to say, and nothing is seen to end before they have spoken: what bursts on an enemy has
/// hurt her, and what splashes has not.
/// </summary>
partial class ViewWorld
{
    /// <param name="Counts">The frame in which the servers look where it lands.</param>
    /// <param name="Met">The ship in the way of a shell that flies low.</param>
    sealed record Shot(uint By, TEAM_TYPE Team, GUN_TYPE Type, int Counts, Vector2 Lands, PhysicsShipObj? Met = null)
    {
        public TargetableObj? Struck;
        /// <summary>Shows what has become of it, once it is down.</summary>
        public Action? End;
    }

    /// <summary>The servers look so many frames earlier or later, as the line of the captain who fired goes.</summary>
    const int MostEarly = 5, MostLate = 2;
    /// <summary>They let a bomb go only over what it will strike.</summary>
    const float NearBomb = 6;

    readonly List<Shot> shots = [];

    ExplosionReport Follow(Shot shot)
    {
        shots.Add(shot);
        return (end, self, height) => shot.End = () =>
        {
            var place = new Vector2(end.x, end.y);
            if (shot.Struck is PhysicsShipObj struck) place = Geometry.OntoHull(struck, place);
            // Nothing harms the own side, or a wreck, and steel is steel all the same.
            var isHit = shot.Struck != null
                || targets.Exists(it => (it.team == shot.Team || it is PhysicsShipObj ship && ship.IsDead()) && Contains(it, place, skin: 0));
            ShowExplosion(place, end.type, self, end.fire_player_id, isHit, height);
        };
    }

    void EndShots() => shots.RemoveAll(shot =>
    {
        if (shot.End == null || shot.Struck == null && !world.GameIsOver() && IsOpen(shot)) return false;
        shot.End();
        return true;
    });

    /// <summary>Whether the servers may still say that it has struck.</summary>
    bool IsOpen(Shot shot)
    {
        if (shot.By != selfShip.id) return shot.Counts >= world.frame;
        var seemsToStrike = targets.Exists(it => it.team != shot.Team && Lies(shot, it));
        return shot.Counts + (seemsToStrike ? MostLate : 0) > world.remoteBuffFrame;
    }

    /// <summary>The servers tell in one sum what a ship's weapon does to another in a frame: as many shots have struck as lie on her.</summary>
    public void Strike(PB_TN_SC_Explosion told)
    {
        foreach (var hit in told.hitted_players)
        {
            if (targets.Find(it => it.id == hit.hitted_player_id) is not { } struck) continue;
            var open = shots.FindAll(shot => shot.Struck == null && shot.By == told.fire_player_id && shot.Type == told.type
                && shot.Counts - (int)told.frame is >= -MostLate and <= MostEarly);
            var lying = open.FindAll(shot => Lies(shot, struck));
            if (lying.Count == 0 && open.MinBy(shot => Vector2.Distance(shot.Lands, struck.GetPos())) is { } nearest) lying.Add(nearest);
            foreach (var shot in lying) if (shot.Counts == lying.Min(static it => it.Counts)) shot.Struck = struck;
        }
    }

    /// <summary>Whether it lies on a ship, or an airport, in the frame in which it counts.</summary>
    bool Lies(Shot shot, TargetableObj it)
    {
        if (shot.Met != null) return shot.Met == it;
        var since = (it.isPlayer ? world.GetLocalFrame() : world.frame) - shot.Counts;
        var sailed = it.box2d.GetTempLinearVel() * (since * XBox2D.DT);
        return Contains(it, shot.Lands + sailed, shot.Type == GUN_TYPE.GUN_PLANE ? NearBomb : 0);
    }
}
