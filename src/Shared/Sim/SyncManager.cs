namespace Tessarn.Shared.Sim;

/// <summary>
/// Keeps the player's own ship half a round trip ahead of the server and all others a little behind it,
/// by playing the next second in more or fewer steps.
/// </summary>
public sealed class SyncManager
{
    public const int FRAMES_PER_SEC = 10, TICKS_PER_FRAME = 100, MAX_PING_FRAME = 10, MAX_NET_LEVEL = 3, MIN_NET_LEVEL = 0, LEVEL_PING_UNIT = 300;
    /// <summary>Frames that the own ship and the others keep in hand.</summary>
    public const int LOCAL_MIN_BUF_FRAMES = 0, REMOTE_MIN_BUF_FRAMES = 2;
    const int MaxSteps = 50, MaxMisses = 10;

    readonly Smoother _netSmoother = new();
    readonly Pace local = new(), remote = new();
    int _lagFrames, _minPing, _maxPing, _curPing, _avgPing, _sendPingFailCnt;
    bool _isSendPing;
    long _pingSendTime;

    public static SyncManager Instance => BattleContext.Current.Sync;

    public SyncManager() => Init();

    public void Init()
    {
        _avgPing = _lagFrames = _curPing = _sendPingFailCnt = 0;
        (_minPing, _maxPing, _isSendPing) = (int.MaxValue, int.MinValue, false);
        _netSmoother.Init();
        local.Init();
        remote.Init();
    }

    /// <summary>One ping is out at a time; each turn that one is still missing counts.</summary>
    public void SendPing(Action sendPingPacket)
    {
        if (_isSendPing)
        {
            _sendPingFailCnt++;
            Outlog.Warn($"[SyncManager][SendPing] IsSendPing is true, sendPingFailCnt:{_sendPingFailCnt}{(IsNeedDisconnect() ? " is need disconnect" : "")}");
            return;
        }
        _sendPingFailCnt = 0;
        _isSendPing = true;
        _pingSendTime = GameTime.GetLocalTick();
        sendPingPacket();
    }

    public bool IsNeedDisconnect() => _sendPingFailCnt > MaxMisses;

    /// <param name="remoteBufferFrame">The newest frame whose commands have come in.</param>
    public void RecvPong(bool started, int serverFrame, int localFrame, int remoteFrame, int remoteBufferFrame)
    {
        if (!_isSendPing) return;
        _isSendPing = false;
        _lagFrames = localFrame - remoteFrame;
        AddSample((int)Math.Max(0, GameTime.GetLocalTick() - _pingSendTime));
        if (!started) return;

        var ahead = serverFrame + GetHalfRTTSFrame() + LOCAL_MIN_BUF_FRAMES - localFrame;
        local.Plan(ahead, surplus: Math.Max(0, -ahead));

        var behind = serverFrame - remoteFrame - 1 - REMOTE_MIN_BUF_FRAMES;
        remote.Plan(behind < 0 ? behind : Math.Min(behind, remoteBufferFrame - remoteFrame), surplus: Math.Max(0, behind));
    }

    int GetHalfRTTSFrame() => Math.Min((int)MathF.Ceiling(_netSmoother.RTTS * 0.5f / TICKS_PER_FRAME), MAX_PING_FRAME);

    void AddSample(int ping)
    {
        _minPing = Math.Min(_minPing, ping);
        _maxPing = Math.Max(_maxPing, ping);
        _curPing = ping;
        _avgPing = _avgPing <= 0 ? ping : (int)(ping * 0.125f + _avgPing * 0.875f);
        _netSmoother.Sample(ping);
    }

    /// <summary>How long the next step of the own ship lasts.</summary>
    public float GetLocalUpdateDt() => local.Next();
    /// <summary>The same for all others.</summary>
    public float GetRemoteUpdateDt() => remote.Next();

    public int GetNetLevel() => Math.Max(MIN_NET_LEVEL, MAX_NET_LEVEL - _avgPing / LEVEL_PING_UNIT);
    public int GetPing() => _avgPing;
    public int GetLagFrames() => _lagFrames;

    public Dictionary<string, int> DumpInfo() => new()
    {
        ["lagFrames"] = _lagFrames,
        ["curPing"] = _curPing,
        ["minPing"] = _minPing,
        ["avgPing"] = _avgPing,
        ["maxPing"] = _maxPing,
        ["localSlow"] = local.Slowed,
        ["localQuick"] = local.Quickened,
        ["localBuffer"] = (int)local.Surplus.RTT,
        ["remoteSlow"] = remote.Slowed,
        ["remoteQuick"] = remote.Quickened,
        ["remoteBuffer"] = (int)remote.Surplus.RTT,
    };

    /// <summary>One clock's steps until the next answer of the server.</summary>
    sealed class Pace
    {
        public readonly Smoother Surplus = new();
        readonly Queue<float> steps = new();
        public int Slowed, Quickened;

        public void Init()
        {
            Surplus.Init();
            steps.Clear();
            Slowed = Quickened = 0;
        }

        /// <param name="need">Frames to gain in the next second; below 0, to lose.</param>
        public void Plan(int need, int surplus)
        {
            Surplus.Sample(surplus);
            var count = Math.Clamp(need + FRAMES_PER_SEC, 1, MaxSteps);
            steps.Clear();
            for (var i = 0; i < count; i++) steps.Enqueue(1000 / count / 1000f);
            Quickened += Math.Max(0, count - FRAMES_PER_SEC);
            Slowed += Math.Max(0, FRAMES_PER_SEC - count);
        }

        public float Next() => steps.TryDequeue(out var step) ? step : 1f / FRAMES_PER_SEC;
    }
}

/// <summary>Estimates a round trip the way TCP does: a smoothed value, its deviation and a limit for outliers.</summary>
public sealed class Smoother(float a = 0.125f, float b = 0.125f, float c = 2)
{
    public float RTT { get; private set; }
    public float RTTS { get; private set; }
    public float RTTD { get; private set; }
    public float RTO { get; private set; }

    public void Init() => RTT = RTTS = RTTD = RTO = 0;

    public void Sample(float s)
    {
        RTT = RTO > 0 ? Math.Min(s, RTO) : s;
        RTTS = RTTS <= 0 ? RTT : a * RTT + (1 - a) * RTTS;
        RTTD = RTTD <= 0 ? RTT / 2 : (1 - b) * RTTD + b * MathF.Abs(RTTS - RTT);
        RTO = RTTS + c * RTTD;
    }

    public override string ToString() => $"RTT:{RTT}, RTTS:{RTTS}, RTTD:{RTTD}, RTO:{RTO}";
}
