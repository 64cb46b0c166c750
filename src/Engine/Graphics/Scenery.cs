namespace Tessarn.Engine.Graphics;

/// <summary>Everything in the world that can be seen, kept by the components themselves.</summary>
public sealed class Scenery
{
    public List<Model> Models { get; } = [];
    public List<Island> Islands { get; } = [];
    public List<Waterline> Waterlines { get; } = [];
    public List<Wash> Washes { get; } = [];
    public List<Trail> Trails { get; } = [];
    public List<SeaMark> Marks { get; } = [];
    public List<BillowSource> Billows { get; } = [];
    /// <summary>The water and the air over it; without one, nothing of the world is drawn.</summary>
    public Sea? Sea { get; internal set; }
    /// <summary>Whether frames are drawn. What is only there for the eye costs nothing while they are not.</summary>
    public bool IsSeen { get; set; }
    public SceneDetail Detail { get; set; } = SceneDetail.Full;
    public SceneBudget Budget => SceneBudget.Of(Detail);
    /// <summary>The world is drawn at this share of the window's height and width; the interface always at all of it.</summary>
    public float Resolution { get; set; } = 1;

    /// <summary>The height of the ground above the water, negative where there is none.</summary>
    public float GroundAt(float x, float z)
    {
        var highest = Terrain.Deep;
        foreach (var island in Islands) highest = Math.Max(highest, island.HeightAt(x, z));
        return highest;
    }
}
