namespace Tessarn.Game.Battle.World;

/// <summary>Lifts the battle's view over land that lies before the ship, and turns and widens it until both ship and horizon are seen.</summary>
sealed class Overlook
{
    const float Clearance = 1, Steepest = 0.6f, Time = 0.4f;
    /// <summary>Where horizon and ship may lie at most, as shares of the way from the middle of the screen to its edges: between the score and the own plate.</summary>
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

    /// <summary>The view never stands lower, however quickly the land rises before it.</summary>
    public static float Ground(Vector2 place) => MathF.Max(Stage.Current.Scenery.GroundAt(place.X, place.Y) + Clearance, 0);
}
