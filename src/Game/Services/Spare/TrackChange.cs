using Tessarn.Engine.Sound;

namespace Tessarn.Game.Services.Spare;

public enum BGMState { ePlaying, eStop, eFadeIn, eFadeOut }

/// <summary>
/// Beside an <see cref="AudioManager"/>:
/// the present track sinks before the next one begins, and tracks can follow each other by lot.
/// </summary>
public sealed class TrackChange : Component
{
    public List<string> mRandomBgmList = [];
    string preBgmName = "";

    public BGMState State { get; private set; } = BGMState.eStop;
    AudioManager Audio => Object.Get<AudioManager>()!;
    SoundSource Music => Object.Get<SoundSource>()!;

    public void PlayBGM(string bgmName, bool fade, bool useRandom)
    {
        Outlog.Debug("playBGM = " + bgmName);
        var clip = Audio.GetBgmClip(bgmName) ?? throw new ArgumentException(bgmName + " not found", nameof(bgmName));
        preBgmName = bgmName;
        if (Music.Clip != clip) Restart(GoOver(fade, useRandom), nameof(GoOver));
    }

    IEnumerator<Wait> GoOver(bool fade, bool useRandom)
    {
        State = BGMState.eFadeOut;
        while (fade && Music is { IsPlaying: true, Volume: > 0 })
        {
            Music.Volume -= Clock.Delta / Audio.fadeDuration;
            yield return Wait.NextFrame;
        }
        State = BGMState.ePlaying;
        Audio.PlayBattleBGM(preBgmName, loop: !useRandom);
        while (useRandom)
        {
            yield return Wait.Until(() => !Music.IsPlaying);
            if (GetRandomIndex() is not (>= 0 and var next)) break;
            preBgmName = mRandomBgmList[next];
            Audio.PlayBattleBGM(preBgmName, loop: false);
        }
    }

    /// <summary>Another track than the last one, where there is another.</summary>
    public int GetRandomIndex()
    {
        if (mRandomBgmList.Count == 0) Outlog.Debug("randomBgm list is null, can't use random mode", true);
        if (mRandomBgmList.Count <= 1) return mRandomBgmList.Count - 1;
        var others = Enumerable.Range(0, mRandomBgmList.Count).Where(i => mRandomBgmList[i] != preBgmName).ToList();
        return others.Count == 0 ? 0 : others[Stage.Random.Next(others.Count)];
    }
}

/// <summary>For all that sounds at once.</summary>
public static class SoundDesk
{
    extension(AudioManager audio)
    {
        IEnumerable<SoundSource> Effects => audio.Transform.Children.Select(static child => child.Object.Get<SoundSource>()!);

        public void StopSE(string name) { foreach (var effect in audio.Effects) if (effect.Clip?.Name == name) effect.Stop(); }
        public void StopSE() { foreach (var effect in audio.Effects) effect.Stop(); }
        public void SetPitch(float p) { foreach (var source in audio.Object.AllBelow<SoundSource>()) source.Pitch = p; }
    }
}
