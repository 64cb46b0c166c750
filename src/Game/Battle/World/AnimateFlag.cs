using Tessarn.Game.Battle.World.Models;

namespace Tessarn.Game.Battle.World;

/// <summary>An ensign in the wind: it shows one cloth after the other.</summary>
public sealed class AnimateFlag : Component
{
    const float Shortest = 0.1f;

    /// <summary>Seconds for which a cloth shows, and how much chance changes that.</summary>
    public float playSpeed = 0.1f, playSpeedRandom = 0.03f;
    public bool playOnStart = true;
    public float length = 0.4f;

    /// <summary>Seen from close by, as on the own ship.</summary>
    public bool isClose;
    Mesh[] meshCache = [];
    Model? model;
    float currentSpeed;
    int currentFrame;
    bool isPlay;

    protected override void Start()
    {
        isPlay |= playOnStart;
        Transform.LocalScale = new(length);
        DrawSpeed();
    }

    /// <summary>A country without a flag hides it.</summary>
    public void SetFlag(string flagName)
    {
        model ??= Object.GetOrAdd<Model>();
        meshCache = FlagCloth.Of(flagName, isClose);
        model.Enabled = meshCache.Length > 0;
        if (model.Enabled) ShowFrame(Stage.Random.Next(meshCache.Length));
    }

    public void Play() => isPlay = true;
    public void Stop() => isPlay = false;

    protected override void Step()
    {
        if (meshCache.Length == 0 || (currentSpeed -= Clock.Delta) > 0 || !isPlay) return;
        ShowFrame((currentFrame + 1) % meshCache.Length);
        DrawSpeed();
    }

    void ShowFrame(int frame)
    {
        currentFrame = frame;
        model!.Mesh = meshCache[frame];
    }

    void DrawSpeed() => currentSpeed = playSpeedRandom <= 0 ? playSpeed
        : float.Lerp(MathF.Max(playSpeed - playSpeedRandom, Shortest), playSpeed + playSpeedRandom, Stage.Random.NextSingle());
}
