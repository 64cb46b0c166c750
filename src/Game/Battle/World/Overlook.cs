namespace Tessarn.Game.Battle.World;

/// <summary>Lifts the battle's view over land that lies before the ship, and turns and widens it until both ship and horizon are seen.</summary>
sealed class Overlook
{
    const float Clearance = 1, Steepest = 0.6f, Time = 0.4f;
    /// <summary>
    /// Where horizon and ship may lie at most, as shares of the way from the middle of the screen to its edges: between the score and the
    /// own plate.
    /// </summary>
    const float Horizon = 0.62f, Ship = 0.36f;
    /// <summary>What is right beside the hull may hide some of it.</summary>
    const int Steps = 12, FirstStep = 3;

    float riseSpeed, pitchSpeed, viewSpeed;

    /// <summary>What the view stands higher than over open water; how many degrees it looks further down, and how many more it sees.</summary>
    public float Rise { get; private set; }
    public float Pitch { get; private set; }
    public float View { get; private set; }

    /// <param name="way">From the ship to the view, over the sea.</param>
    /// <param name="hull">From the ship's middle towards its stem, as far as it has to be seen.</param>
    public void Update(Vector2 ship, Vector2 way, Vector2 hull, float height, float pitch, float fieldOfView, float elapsed)
    {
        var distance = way.Length();
        var needed = MathF.Max(MathF.Min(HeightFor(ship, way, hull), distance * Steepest), Ground(ship + way));
        // The ship may lie as low as it does over open water.
        var normal = MathF.Tan(MathSP.DegreeToRadian(fieldOfView / 2));
        var low = MathF.Max(Ship, MathF.Tan(MathF.Atan(height / distance) - MathSP.DegreeToRadian(pitch)) / normal);
        // Half the height of a view, one unit away, in which horizon and ship stand that far apart.
        var down = (height + Rise) / distance;
        var (both, product) = (Horizon + low, Horizon * low * down);
        var half = MathF.Max((MathF.Sqrt(both * both + 4 * product * down) - both) / (2 * product), normal);
        Approach(MathF.Max(needed - height, 0), MathF.Max(Degrees(down) - Degrees(low * half) - pitch, 0), 2 * Degrees(half) - fieldOfView, elapsed);
    }

    /// <summary>Nobody needs to see the ship any more.</summary>
    public void Settle(float elapsed) => Approach(0, 0, 0, elapsed);

    void Approach(float rise, float pitch, float view, float elapsed)
    {
        Rise = MathSP.SmoothDamp(Rise, rise, ref riseSpeed, Time, elapsed);
        Pitch = MathSP.SmoothDamp(Pitch, pitch, ref pitchSpeed, Time, elapsed);
        View = MathSP.SmoothDamp(View, view, ref viewSpeed, Time, elapsed);
    }

    static float Degrees(float slope) => MathSP.RadianToDegree(MathF.Atan(slope));

    /// <summary>So high the view must be for its lines to the hull to pass over the ground.</summary>
    static float HeightFor(Vector2 ship, Vector2 way, Vector2 hull)
    {
        var highest = 0f;
        for (var step = FirstStep; step <= Steps; step++)
        {
            var share = step / (float)Steps;
            for (var end = -1; end <= 1; end++) highest = MathF.Max(highest, Ground(ship + hull * (end * (1 - share)) + way * share) / share);
        }
        return highest;
    }

    static float Ground(Vector2 place) => MathF.Max(Stage.Current.Scenery.GroundAt(place.X, place.Y) + Clearance, 0);

    /// <summary>How much of a way out from a ship, which begins and ends at these heights, is free of land.</summary>
    public static float FreeShare(Vector2 ship, Vector2 way, float from, float to)
    {
        const int steps = 14, halvings = 5;
        var side = way.Length() > 1e-5f ? new Vector2(way.Y, -way.X) / way.Length() * Clearance : Vector2.Zero;
        var free = 0f;
        for (var step = 1; step <= steps; step++)
        {
            var blocked = step / (float)steps;
            if (IsFree(blocked)) { free = blocked; continue; }
            for (var i = 0; i < halvings; i++)
            {
                var middle = (free + blocked) / 2;
                if (IsFree(middle)) free = middle;
                else blocked = middle;
            }
            return free;
        }
        return 1;

        bool IsFree(float share)
        {
            var (place, height) = (ship + way * share, float.Lerp(from, to, share));
            return Ground(place) <= height && Ground(place + side) <= height && Ground(place - side) <= height;
        }
    }

    /// <summary>How high a view must stand to clear the ships there, all but one. It begins to climb a little before it meets a hull.</summary>
    public static float OverHulls(Vector2 place, Transform? own)
    {
        const float climb = 6;
        var highest = 0f;
        foreach (var wash in Stage.Current.Scenery.Washes)
        {
            if (!wash.Object.IsActive || wash.Transform.Parent is not { } hull || hull == own) continue;
            if (hull.Object.Get<Model>()?.Mesh is not { } mesh) continue;
            var (off, ahead) = (place - wash.Here, wash.Heading);
            var (aside, along) = (MathF.Abs(off.X * ahead.Y - off.Y * ahead.X) - wash.Beam / 2, MathF.Abs(Vector2.Dot(off, ahead)) - wash.Length / 2);
            var near = 1 - new Vector2(MathF.Max(aside, 0), MathF.Max(along, 0)).Length() / climb;
            if (near > 0) highest = MathF.Max(highest, (hull.Position.Y + mesh.Box.High.Y + Clearance) * near * near * (3 - 2 * near));
        }
        return highest;
    }
}
