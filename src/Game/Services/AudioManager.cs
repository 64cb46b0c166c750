using Tessarn.Engine.Sound;

namespace Tessarn.Game.Services;

/// <summary>One source for the music, which it fades, and a pool for the effects, which follow what they belong to.</summary>
public sealed class AudioManager : Component
{
    /// <summary>Seconds from silence to full loudness.</summary>
    public float fadeDuration = 2;
    public float mBGMVolume = 0.15f;
    public List<string> mBGMList = [];
    /// <summary>Effects that must not be late when they are first heard.</summary>
    public List<string> mOEList = [];
    /// <summary>Long ones that the end of a battle brings.</summary>
    public List<string> resultList = [];

    SoundSource bgmSource = null!;
    readonly List<SoundSource> seSources = [];
    readonly List<audioFollower> followerAudios = [];
    bool isSEOn = true, isBGMOn = true, isRising, isPrepared;
    /// <summary>What began everywhere in this frame: ten hits at once make one sound on the glass.</summary>
    readonly Dictionary<(SoundClip, float), SoundSource> begun = [];
    /// <summary>The track last asked for, also while music is off.</summary>
    string mBGMName = "";

    /// <summary>An effect that stays with its object. The tag is the caller's own name for it.</summary>
    sealed record audioFollower(Transform follow, SoundSource source, float volume, string? tag);

    static bool IsHighDevice => GameConfig.GAME_SETTING == GameConfig.HI_DEVICE;

    protected override void Wake()
    {
        Object.KeepAcrossScenes();
        bgmSource = Object.Add<SoundSource>();
        bgmSource.Loop = true;
    }

    /// <summary>Has the first sounds made one after the other, beside the game.</summary>
    void Prepare()
    {
        isPrepared = true;
        List<SoundClip?> first = [.. mOEList.Select(Effect), .. mBGMList.Select(GetBgmClip), .. resultList.Select(Effect)];
        Task.Run(async () => { foreach (var clip in first) if (clip != null) await clip.Prepare(); });
    }

    /// <summary>Null for no name: some buttons are silent.</summary>
    public SoundClip? Effect(string name) => name.Length == 0 ? null : Stage.Sounds.Find("sounds/" + name);
    public SoundClip? GetBgmClip(string name) => Stage.Sounds.Find("BGM/" + name);

    public SoundSource? PlaySE(string seName, SceneObject? target, float delay, bool isLoop, float volume, string? tag = null, float pitch = 1)
    {
        if (Effect(seName) is { } clip) return PlaySE(clip, target, volume, delay, isLoop, tag, pitch);
        Outlog.Debug(seName + " not found", true);
        return null;
    }

    public SoundSource? PlaySE(SoundClip? audioClip, SceneObject? target, float volume, float delay, bool isLoop, string? tag, float pitch = 1)
    {
        if (!isSEOn || volume <= 0 || audioClip == null) return null;
        if (target != null && (target.Transform.Position - Listener.Position).LengthSquared() > GameConfig.maxSoundDis) return null;
        if (target == null && begun.TryGetValue((audioClip, delay), out var same) && same.IsPlaying && same.Clip == audioClip) return same;
        var source = seSources.Find(s => !s.IsPlaying) ?? NewSource();
        // It may have ended in this very frame, and whom it followed would place the new sound too.
        followerAudios.RemoveAll(f => f.source == source);
        (source.Clip, source.Loop, source.Pitch) = (audioClip, isLoop, pitch);
        (source.Volume, source.Pan, source.SpatialBlend) = (volume, 0, 0);
        if (target == null) begun[(audioClip, delay)] = source;
        else
        {
            followerAudios.Add(new(target.Transform, source, volume, tag));
            Place(followerAudios[^1]);
        }
        source.Play(delay);
        return source;
    }

    Transform Listener => Camera.Main?.Transform ?? Transform;

    SoundSource NewSource()
    {
        var source = new SceneObject("Effect", Transform).Add<SoundSource>();
        seSources.Add(source);
        return source;
    }

    void Place(audioFollower follower)
    {
        if (!follower.follow.IsAlive()) return;
        if (IsHighDevice) ApplyReal3D(follower.source, follower.follow, follower.volume);
        else ApplyFake3D(follower.source, follower.follow, follower.volume);
    }

    public static void ApplyReal3D(SoundSource source, Transform target, float volume)
    {
        if (target.Object.IsActive) source.Transform.Position = target.Position;
        (source.SpatialBlend, source.MinDistance, source.MaxDistance, source.Volume) = (1, 10, 500, volume);
    }

    /// <summary>Tells the side and the distance by the balance and the loudness alone.</summary>
    public void ApplyFake3D(SoundSource source, Transform target, float volume)
    {
        var direction = target.Position - Listener.Position;
        var distance = direction.LengthSquared();
        var side = Vector3.Dot(Listener.Right, direction);
        source.Pan = distance > 0 ? MathF.CopySign(Math.Min(1, side * side / distance), side) : 0;
        source.SpatialBlend = 0;
        var loud = Math.Clamp(volume, 0, 1) * MathF.Pow(1 - Math.Clamp(distance / GameConfig.maxSoundDis, 0, 1), 3);
        source.Volume = loud < 0.01f ? 0 : loud;
    }

    public void SwitchSE(bool flg) => isSEOn = flg;

    public void SwitchBGM(bool flg)
    {
        isBGMOn = flg;
        if (flg) PlayBGM();
        else StopBGM();
    }

    public bool BgmIsOpen() => isBGMOn;
    public bool SeIsOpen() => isSEOn;

    public void PlayBGM() { if (mBGMName.Length > 0) PlayBGM(mBGMName); }

    public void PlayBGM(string acName)
    {
        mBGMName = acName;
        PlayBattleBGM(acName, loop: true);
    }

    /// <summary>As the others, but the music switch does not bring it back.</summary>
    public void PlayBattleBGM(string bgmName, bool loop)
    {
        if (!isBGMOn) return;
        var clip = GetBgmClip(bgmName);
        if (clip == null) Outlog.Debug("audio clip is null...", true);
        (bgmSource.Clip, bgmSource.Loop, bgmSource.Volume) = (clip, loop, 0);
        bgmSource.Play();
        isRising = true;
    }

    /// <summary>There is one track for all battles.</summary>
    public void PlayRandomBgm() => PlayBGM("GuideSea");

    public void StopBGM()
    {
        bgmSource.Stop();
        bgmSource.Clip = null;
        isRising = false;
    }

    /// <summary>Drops all effects: their scene is gone.</summary>
    public void Clear()
    {
        foreach (var source in seSources) source.Object.Destroy();
        seSources.Clear();
        followerAudios.Clear();
    }

    protected override void Step()
    {
        begun.Clear();
        // The device wakes a while after the game.
        if (!isPrepared && Stage.Mixer.IsHeard) Prepare();
        if (isRising) Rise(Clock.Delta / fadeDuration);
        for (var i = followerAudios.Count - 1; i >= 0; i--)
        {
            var follower = followerAudios[i];
            if (follower.source.IsPlaying && (follower.follow.IsAlive() || !follower.source.Loop)) { Place(follower); continue; }
            follower.source.Stop();
            followerAudios.RemoveAt(i);
        }
    }

    void Rise(float part)
    {
        bgmSource.Volume = Math.Min(mBGMVolume, bgmSource.Volume + part);
        isRising = bgmSource.Volume < mBGMVolume;
    }
}
