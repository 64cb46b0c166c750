using Concentus;
using Tessarn.Engine.Http;
using Tessarn.Engine.Sound;
using Tessarn.Shared.Protocol;

namespace Tessarn.Game.Platform;

/// <summary>Carries voices through the game's own servers, which pass them on to the team.</summary>
/// <param name="findServer">Where the servers are, and the session that tells them who speaks.</param>
public sealed class TeamRadio(
    VoiceSettings settings, Engine.Scenes.Platform platform, Mixer mixer, Func<(Uri Address, string Session)> findServer) : IVoiceEngine
{
    // The same codec on every machine, whatever lies about there under its name.
    static TeamRadio() => OpusCodecFactory.AttemptToUseNativeLibrary = false;

    readonly Lock log = new();
    RadioLine? line;
    IDisposable? microphone;
    bool captures, isPaused;

    /// <summary>For the game that plays on this thread.</summary>
    public TeamRadio(VoiceSettings settings) : this(settings, Stage.Current.Platform, Stage.Current.Mixer, static () =>
    {
        var server = new Uri(GameConfig.CHAT_URL);
        return (server, HttpRequest.CookiesFor(server));
    }) { }

    public void Join(string channel, string info)
    {
        Leave();
        var (address, session) = findServer();
        line = new(new(address, VoiceLine.Path + channel), session, mixer, settings.HearVolume / 100f, Tell) { IsPaused = isPaused };
        OpenOrCloseMicrophone();
    }

    public void Leave()
    {
        line?.Dispose();
        line = null;
        OpenOrCloseMicrophone();
    }

    public void Capture(bool isOn)
    {
        captures = isOn;
        OpenOrCloseMicrophone();
    }

    public void Pause() => Pause(true);
    public void Resume() => Pause(false);

    void Pause(bool paused)
    {
        isPaused = paused;
        line?.IsPaused = paused;
        OpenOrCloseMicrophone();
    }

    /// <summary>It listens only while there is somebody to hear it.</summary>
    void OpenOrCloseMicrophone()
    {
        var isWanted = captures && !isPaused && line != null;
        if (isWanted == (microphone != null)) return;
        microphone?.Dispose();
        microphone = isWanted ? platform.Listen(new SpeechPacker(settings.SpeakVolume / 100f, line!).Hear) : null;
    }

    void Tell(string what)
    {
        settings.Tell(what);
        if (settings.LogFile is { } file) lock (log) File.AppendAllText(file, $"{DateTime.UtcNow:s} {what}\n");
    }
}
