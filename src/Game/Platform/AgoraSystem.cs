using Tessarn.Game.Flow;
using Tessarn.Game.Services;

namespace Tessarn.Game.Platform;

/// <summary>What carries voices.</summary>
public interface IVoiceEngine
{
    void Join(string channel, string info);
    void Leave();
    /// <summary>Switches the microphone.</summary>
    void Capture(bool isOn);
    void Pause();
    void Resume();
}

/// <summary>With what an engine is made. The id signs in to the service: it is never logged.</summary>
public sealed record VoiceSettings(string AppId, string? LogFile, int SpeakVolume, int HearVolume, Action<string> Tell);

/// <summary>Who may talk to whom: each team of each battle has a channel of its own.</summary>
public sealed class AgoraSystem : KVSingleton<AgoraSystem>
{
    public const string AGORA_JOIN_STATUS = "join", AGORA_LEAVE_STATUS = "leave";

    public static Func<VoiceSettings, IVoiceEngine> MakeEngine = static settings => new TeamRadio(settings);
    static IVoiceEngine? mRtcEngine;

    public string channelId { get; private set; } = "";
    public string agoraStatus { get; private set; } = AGORA_LEAVE_STATUS;
    /// <summary>Nobody in the team could answer, or there is no battle: the driver rests.</summary>
    public bool isSelfAlone { get; private set; } = true;
    /// <summary>There is somebody to talk to, and newcomers aren't talked to yet.</summary>
    public bool CanTalk => !isSelfAlone && GameCore.Instance.pd is { IsTrained: true, clientConfig.voiceChat: true };
    AgoraManager? agoraManager;

    /// <summary>After each login.</summary>
    public void Init()
    {
        Outlog.Debug("======AgoraSystem======>Enter Init");
        (agoraStatus, isSelfAlone) = (AGORA_LEAVE_STATUS, true);
        if (GameCore.Instance.pd is not { clientConfig: { voiceChat: true } config }) return;
        if (mRtcEngine != null) LeaveChannel();
        else
        {
            var isRelease = GameConfig.GAME_CONFIG_MODE == GameConfigMode.RELEASE;
            var log = isRelease ? null : Path.Combine(LaunchSettings.Current.DataFolder, "AgoraSystem.log");
            mRtcEngine = MakeEngine(new(LaunchSettings.Current.voiceId, log, config.speakVolume, config.hearVolume, static line => Outlog.Debug(line)));
        }
        if (!agoraManager.IsAlive()) agoraManager = ResourceLoader.CreateAndInitObject("RerodeviPrefab/AgoraManager", null)?.Get<AgoraManager>();
    }

    /// <summary>The team's channel of a battle that begins.</summary>
    public void SetChannelId(string battleId, int teamId, bool isAlone)
    {
        (channelId, isSelfAlone) = ($"{battleId}{teamId}", isAlone);
        if (!isAlone) agoraStatus = AGORA_LEAVE_STATUS;
        Outlog.Debug($"======AgoraSystem======>Enter SetChannelId: channelId({channelId})isSelfAlone({isAlone})");
    }

    public void JoinChannel()
    {
        if (mRtcEngine == null) return;
        Outlog.Debug("======AgoraSystem======>Enter JoinChannel");
        agoraStatus = AGORA_JOIN_STATUS;
        mRtcEngine.Join(channelId, "tessarn");
    }

    public void LeaveChannel()
    {
        if (mRtcEngine == null) return;
        Outlog.Debug("======AgoraSystem======>Enter LeaveChannel");
        agoraStatus = AGORA_LEAVE_STATUS;
        mRtcEngine.Leave();
    }

    /// <summary>A battle is over: otherwise the driver would join again in the next frame.</summary>
    public void LeaveBattle()
    {
        isSelfAlone = true;
        LeaveChannel();
    }

    public void OpenOrCloseSpeak(bool isOpen) => mRtcEngine?.Capture(isOpen);
    public void PauseAgora() => mRtcEngine?.Pause();
    public void ResumeAgora() => mRtcEngine?.Resume();
}

/// <summary>Keeps channel and microphone as the player's two switches say.</summary>
public sealed class AgoraManager : Component
{
    /// <summary>The switches have changed and are to be read again.</summary>
    public static bool localHearOrSpeakChange = true;

    bool speakIsOpen = true, localHearIsOpen, localSpeakIsOpen;

    protected override void Wake()
    {
        Object.KeepAcrossScenes();
        localHearOrSpeakChange = true;
    }

    protected override void Step()
    {
        var voice = AgoraSystem.Instance;
        if (!voice.CanTalk) return;
        if (localHearOrSpeakChange)
            (localHearIsOpen, localSpeakIsOpen) = (TessarnFileMgr.Instance.LoadAgoraHear(), TessarnFileMgr.Instance.LoadAgoraSpeak());
        if (localHearIsOpen && voice.agoraStatus == AgoraSystem.AGORA_LEAVE_STATUS) voice.JoinChannel();
        else if (!localHearIsOpen && voice.agoraStatus == AgoraSystem.AGORA_JOIN_STATUS) voice.LeaveChannel();
        if (localSpeakIsOpen != speakIsOpen || localHearOrSpeakChange)
        {
            speakIsOpen = localSpeakIsOpen;
            Outlog.Debug($"======AgoraManager======>{(speakIsOpen ? "Open" : "Close")}Speak: success");
            voice.OpenOrCloseSpeak(speakIsOpen);
        }
        localHearOrSpeakChange = false;
    }
}
