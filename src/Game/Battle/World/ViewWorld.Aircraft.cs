using Tessarn.Engine.Sound;
using Tessarn.Engine.Tweens;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>Aircraft and their airports, and what is thrown into the sea to be picked up.</summary>
partial class ViewWorld
{
    readonly List<ViewPlaneObj> planeObjs = [];
    readonly List<ViewPropObject> props = [];
    SoundSource? planeWarningSe;

    public void AddAirportMode(AirportModeObj airports)
    {
        airportMode = airports;
        foreach (var airport in new[] { airports.team1Airport, airports.team2Airport })
        {
            airport.view = new ViewAirport(airport, airport.team == selfTeamId, ViewShipObj.Plates);
            targets.Add(airport);
        }
    }

    public void AddPlaneObj(PhysicsPlaneObj plane)
    {
        var runway = plane.owner is AirportObj airport ? Seen(airport)?.runway : GetShipById(plane.owner.id)?.runway;
        if (runway == null) return;
        if (plane.dead && plane.owner.isPlayer && selfShip.GetCannonById(plane.gun_id) is { } deck) deck.isDead = true;
        if (plane is { owner: PhysicsShipObj { isPlayer: true } own, cur_fly_frame: 0 })
        {
            var way = plane.GetCurForward();
            var reach = way.Length();
            if (reach > 0 && !HasEnemyOn(own, way / reach, reach)) hud.ShowMsgHint("No enemy ahead: aircraft will return", true);
        }
        planeObjs.Add(new(plane.owner.isPlayer, plane.owner.team == selfTeamId, plane, runway, AddExplosion, mark =>
            Follow(new(plane.firePlayerId, plane.owner.team, GUN_TYPE.GUN_PLANE, world.frame + PhysicsPlaneObj.FallFrames, mark))));
    }

    static ViewAirport? Seen(AirportObj airport) => airport.view as ViewAirport;

    /// <summary>An own aircraft that was shot down has to be replaced before the next start.</summary>
    public void HandlePlaneState(PB_TN_SC_PlaneState state, PhysicsPlaneObj plane)
    {
        if (state is not { state: PLANE_STATE.PLANE_DEAD, param: > 0 } || plane.firePlayerId != selfShip.id) return;
        if (selfShip.GetCannonById((int)state.gun_id) is not { } deck) return;
        deck.isDead = true;
        deck.AddCooldown(state.param);
    }

    /// <summary>The nearest enemy aircraft in reach of light guns.</summary>
    Vector3? NearestAircraft(Vector2 from, TEAM_TYPE team, float reach = GameConfig.AntiAirReach)
    {
        Vector3? found = null;
        var nearest = reach * reach;
        foreach (var plane in planeObjs)
        {
            if (plane.pPlane.owner.team == team || !plane.isExist()) continue;
            var at = plane.GetPos();
            var distance = Vector2.DistanceSquared(new(at.X, at.Z), from);
            if (distance <= nearest) (nearest, found) = (distance, at);
        }
        return found;
    }

    void UpdatePlaneObj(PhysicsShipObj own)
    {
        threats.Clear();
        for (var i = planeObjs.Count - 1; i >= 0; i--)
        {
            var plane = planeObjs[i];
            var hasEnded = plane.Update(isGameOver);
            if (hasEnded) planeObjs.RemoveAt(i);
            if (hasEnded || plane.selfTeam || own.state != ObjectState.ALIVE) continue;
            if (AABBCastPlaneWarning(plane.pPlane, own)) threats.Add(BearingOf(plane.pPlane.curPos, own));
        }
        if (isGameOver) return;
        hud.ShowPlanes(threats);
        if (threats.Count == 0) SetPlaneWarning();
        else planeWarningSe ??= AudioTools.Instance.PlaySE("skywarning", camera.Object, 0, true);
    }

    void SetPlaneWarning() => EndLoop(ref planeWarningSe);

    /// <summary>Whether the way on which an aircraft flies leads over the own ship.</summary>
    static bool AABBCastPlaneWarning(PhysicsPlaneObj plane, PhysicsShipObj own)
    {
        var way = plane.GetCurForward();
        if (way.LengthSquared() < 1e-10f) return false;
        way = Vector2.Normalize(way);
        var to = own.GetPos() - plane.curPos;
        var (ahead, aside) = (Vector2.Dot(to, way), MathF.Abs(way.Y * to.X - way.X * to.Y));
        return ahead >= 0 && ahead <= GameConfig.PlaneDangerDis && aside <= MathF.Max(own.property.size.X, own.property.size.Y);
    }

    public void AddProp(PB_TN_SC_PropInfo prop) => props.Add(new(prop));

    /// <param name="picker">Whoever takes it; without one it just goes.</param>
    public void RemoveProp(uint id, PhysicsShipObj? picker)
    {
        const float flight = 0.5f, size = 0.2f;
        if (props.Find(prop => prop.id == id) is not { } gone) return;
        props.Remove(gone);
        if (gone.propTrans is not { } thing) return;
        if (picker == null)
        {
            PrefabManager.instance?.Destory(thing);
            return;
        }
        TweenScale.Begin(thing, flight, new(size));
        var to = picker.GetPos();
        var way = TweenPosition.Begin(thing, flight, new(to.X, thing.Transform.Position.Y, to.Y), Easing.EaseIn);
        way.OnFinished = () => PrefabManager.instance?.Destory(thing);
    }
}
