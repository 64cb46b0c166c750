using Tessarn.Engine.Sound;

namespace Tessarn.Game.Services;

/// <summary>Sounds and music by name, as far as the player wants them.</summary>
public sealed class AudioTools : KVSingleton<AudioTools>
{
    AudioManager? audio;

    AudioManager Audio => audio.IsAlive() ? audio : audio = ResourceLoader.CreateAndInitObject("TL-Prefabs/AudioPrefab", null)!.Get<AudioManager>()!;

    public void InitWithDefault() => _ = Audio;

    /// <summary>Goes by what the player has switched on and off.</summary>
    public void Init()
    {
        Audio.SwitchSE(TessarnFileMgr.Instance.LoadSe() == "open");
        Audio.SwitchBGM(TessarnFileMgr.Instance.LoadBgm() == "open");
    }

    public bool BmgOn() => Audio.BgmIsOpen();
    public bool SeOn() => Audio.SeIsOpen();
    public void OpenBgm() => SwitchBgm(true);
    public void CloseBgm() => SwitchBgm(false);
    public void OpenSe() => SwitchSe(true);
    public void CloseSe() => SwitchSe(false);

    void SwitchBgm(bool isOn)
    {
        Audio.SwitchBGM(isOn);
        TessarnFileMgr.Instance.SaveBGM(isOn);
    }

    void SwitchSe(bool isOn)
    {
        Audio.SwitchSE(isOn);
        TessarnFileMgr.Instance.SaveSe(isOn);
    }

    public void PlayBgm(string name) => Audio.PlayBGM(name);
    public void PlayRandomBgm() => Audio.PlayRandomBgm();
    public void StopBGM() => Audio.StopBGM();
    public void Clear() => Audio.Clear();

    /// <summary>Plays an effect, on an object or everywhere. Null when it is off, unknown or too far away.</summary>
    public SoundSource? PlaySE(string seName, SceneObject? target = null, float delay = 0, bool isLoop = false,
        float volume = 1, string? tag = null, float pitch = 1) =>
        Audio.PlaySE(seName, target, delay, isLoop, volume, tag, pitch);

    /// <summary>The same for the interface's effects.</summary>
    public SoundSource? PlayOE(string name, SceneObject? target = null, float delay = 0, bool isLoop = false, float volume = 1) =>
        Audio.PlaySE(name, target, delay, isLoop, volume);

    /// <summary>Has an effect read before it is first heard; one that is not there is told at once.</summary>
    public void Ready(string name) => Audio.Effect(name);
}
