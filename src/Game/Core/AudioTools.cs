/*
 * Offers sound and music calls through one shared Instance; where a caller leaves them out, target
 * is null, delay 0, looping off and volume 1.
 */
namespace Tessarn.Game.Core;

/// <summary>Sounds and music by name.</summary>
public sealed class AudioTools : KVSingleton<AudioTools>
{
    public void InitWithDefault() { }
    public void Init() { }
    public void PlaySE(string seName, SceneObject? target = null, float delay = 0, bool isLoop = false, float volume = 1, string? tag = null) { }
    public void PlayOE(string name, SceneObject? target = null, float delay = 0, bool isLoop = false, float volume = 1) { }
    public void PlayRandomBgm() { }
    public void StopBGM() { }
    public void Clear() { }
}
