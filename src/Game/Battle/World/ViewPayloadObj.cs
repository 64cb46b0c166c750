/*
 * Shows the escorted ship by following the simulation's payload object. The constructor builds
 * hull, ring, route and edge mark; afterwards UpdateEx moves the ship along the queued poses, and
 * UpdateUIEscort refreshes the colours and the mark. Team 1 is the escorting side, so its players
 * see the ship in friendly paint and the others see an enemy. The ship's gun mounts double as the
 * points from which shots are shown.
 */
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>The ship that is escorted, the ring around it, and its route on the sea.</summary>
public sealed class ViewPayloadObj : BaseObject
{
    const int RouteStep = 100;

    readonly PhysicsPayloadObj payload;
    readonly TEAM_TYPE self;
    readonly ShipBody? body;
    readonly FoothView? fv;
    readonly SceneObject? lineDraw;
    readonly EdgeMark mark = new("EscortBase");
    readonly List<Transform> firePoints = [];
    /// <summary>
    /// Minus infinity lets the first request for a gun through, whatever the clock says.
    /// </summary>
    double lastAirTime = double.NegativeInfinity;

    public ViewPayloadObj(PhysicsPayloadObj phyPayload, TEAM_TYPE team)
    {
        (payload, id, self) = (phyPayload, phyPayload.id, team);
        var table = ShipDB.GetBaseProById(ShipDB.Payload)!;
        body = ShipBody.Build(table, false, null);
        body.ShowSide(team == TEAM_TYPE.TEAM_1);
        // ShipBody names each mount after its gun in the table, so the same names find them again.
        foreach (var gun in table.guns) if (body.Transform.Find(gun.name) is { } point) firePoints.Add(point);
        var place = payload.GetPos();
        ApplyShipPosRot(new(place.X, place.Y, payload.GetRotation()));

        if (ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "escortSelf", body.Transform) is { } ring)
        {
            // Scales the ring from the radius it is modelled for: an escort radius of 30 on a base
            // of 20 gives 1.5. A base of zero leaves it unscaled.
            var scale = GameConfig.baseFoothRadius > 0 ? PhysicsPayloadObj.EscortRadius / GameConfig.baseFoothRadius : 1;
            (ring.Transform.LocalScale, ring.Transform.LocalPosition) = (new(scale, 1, scale), new(0, 0.05f, 0));
            fv = ring.Get<FoothView>();
        }
        lineDraw = DrawRoute();
        ShowState();
        var color = SideColors.Of(team == TEAM_TYPE.TEAM_1);
        mark.SetColor(color);
        if (mark.Icon is not { } icon) return;
        icon.foothHint.Color = color;
        icon.foothHint.SetText(ModeTexts.Of(GAME_MODE.GM_Escort, team).Task);
    }

    SceneObject? DrawRoute()
    {
        var line = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + (self == TEAM_TYPE.TEAM_1 ? "LineDrawSelf" : "LineDrawEmy"), null);
        // Without a drawer or at least two path points nothing is drawn, but the object is still
        // returned so that Hide can reach it.
        if (line?.Get<LineDrawer>() is not { } drawer || BattleContext.Current.Escorts is not { Count: > 1 } path) return line;
        line.Transform.Position = new(0, PrefabManager.SeaHeight, 0);
        // The last index goes in by itself, or a path whose end is no multiple of RouteStep would
        // stop short.
        var stops = new SortedSet<int> { path.Count - 1 };
        for (var i = 0; i < path.Count; i += RouteStep) stops.Add(i);
        // Zero or an index outside the path means that there is no middle mark.
        var middle = payload.middlepoint > 0 && payload.middlepoint < path.Count ? payload.middlepoint : -1;
        if (middle > 0) stops.Add(middle);
        // The drawer wants the middle's place among the chosen stops, not in the path. With 250
        // points and the middle at 130 the stops are 0, 100, 130, 200 and 249, so the index is 2.
        drawer.DrawPoints([.. stops.Select(stop => path[stop])], middle < 0 ? -1 : stops.TakeWhile(stop => stop < middle).Count());
        return line;
    }

    public bool isEmptyTF() => !body.IsAlive();
    public Vector2 GetPos() => body.IsAlive() ? new(body.Transform.Position.X, body.Transform.Position.Z) : payload.GetPos();

    public void Hide()
    {
        if (body.IsAlive()) body.Object.Active = false;
        if (lineDraw.IsAlive()) lineDraw.Active = false;
        mark.Hide();
    }

    /// <param name="v">x, y and radians.</param>
    void ApplyShipPosRot(Vector3 v) => body!.Lie(new(v.X, 0, v.Y), new(0, MathSP.RadianToDegree(v.Z), 0));

    public void UpdateEx()
    {
        if (!body.IsAlive()) return;
        var at = body.Transform;
        // Has to be read before the new pose is applied, since GetPos reads the body itself.
        var before = GetPos();
        // Only x, z and heading go back into the smoothing. Height, pitch and roll come from the
        // waves in Lie and would otherwise pile up from step to step.
        var pose = new Vector3(at.Position.X, at.Position.Z, MathSP.DegreeToRadian(at.EulerAngles.Y));
        ApplyShipPosRot(MathSP.SmoothPosRotFrame(payload.shipPosQueue, pose, ref smoothCount, ref smoothTime, ref smoothPRdis, "Payload"));
        // The limit is on the squared distance, so a step of more than 0.001 counts as moving. The
        // wake then runs at half strength, whatever the real speed.
        body.SetEmit(Vector2.DistanceSquared(before, GetPos()) > 1e-6f, 0.5f);
    }

    void ShowState()
    {
        var escortColor = self == TEAM_TYPE.TEAM_1 ? SideColors.Own : ViewFoothold.emyFootholdCol;
        // The ring is white until someone of team 1 is counted at the ship; then it takes the
        // friendly colour for team 1 and red for the others.
        fv?.SetColor(payload.team1Count > 0 ? escortColor : ViewFoothold.normalCol);
        if (mark.Icon is { } icon) icon.foothIcon.SpriteName = payload.lockFrame <= 0 ? "EscortIcon" : "CapLock";
    }

    public void UpdateUIEscort(bool showMark, Camera cam)
    {
        ShowState();
        if (showMark && body.IsAlive()) mark.Show(body.Transform.Position, cam);
        else mark.Hide();
    }

    public Vector3 GetNearestFirePoint(Vector3 hitPos)
    {
        var nearest = firePoints.MinBy(point => Vector3.DistanceSquared(point.Position, hitPos));
        // With no mounts MinBy gives null, and a point 2 above the ship's origin stands in.
        return nearest?.Position ?? body!.Transform.Position + new Vector3(0, 2, 0);
    }

    /// <summary>A gun that may fire at an aircraft now.</summary>
    public Transform? GetRandomAirGunForFire()
    {
        var now = Stage.Current.Clock.Time;
        // One timer serves all the guns, and being given a gun starts it anew, so ask only when a
        // shot will follow.
        if (firePoints.Count == 0 || now - lastAirTime < GameConfig.AirGunInterval) return null;
        lastAirTime = now;
        return firePoints[Stage.Current.Random.Next(firePoints.Count)];
    }
}

/// <summary>Draws a way along a line of points on the water, with marks where it begins, turns and ends.</summary>
public sealed class LineDrawer : Component
{
    public float lineWidth = 0.5f, startendSize = 3;
    public Color color = Color.White;

    /// <summary>
    /// Adds marks without removing earlier ones, in the colour and sizes set at the time of the
    /// call.
    /// </summary>
    public void DrawPoints(List<Vector2> ps, int middleIndex)
    {
        if (ps.Count < 2) return;
        // The line's shape already holds the points, so it sits at the origin, while each ring is
        // moved to its own point. A middle index of -1 gets no ring.
        Mark(Vector3.Zero, MarkShape.Line(ps, lineWidth, 5));
        foreach (var index in new[] { 0, middleIndex, ps.Count - 1 })
            if (index >= 0 && index < ps.Count) Mark(new(ps[index].X, 0, ps[index].Y), MarkShape.Ring(startendSize, startendSize * 0.3f));
    }

    void Mark(Vector3 place, MarkShape shape)
    {
        var mark = new SceneObject("LineDraw", Transform);
        mark.Transform.LocalPosition = place;
        var light = mark.Add<SeaMark>();
        (light.Shape, light.Color) = (shape, color);
    }
}
