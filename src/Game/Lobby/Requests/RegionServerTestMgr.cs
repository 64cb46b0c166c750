using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Game.Lobby.Requests;

public sealed class NetTestResult(string region, int ping)
{
    public readonly string region = region;
    public readonly int ping = ping;
}

/// <summary>
/// Knows how far each region's battle servers are, and which of them had better be reached over TCP for a while.
/// Stepped once a frame on the main thread.
/// </summary>
public sealed class RegionServerTestMgr(Network? network) : KVSingleton<RegionServerTestMgr>
{
    const long UdpBan = 300000;
    const int UnknownPing = 999;

    readonly Network network = network ?? Network.Default;
    readonly Dictionary<string, long> UDPDisconnectDict = [];
    Dictionary<string, RegionServerTest> regionServerTestDict = [];
    bool isTesting;
    string userID = "";
    Action? testOverCallback;

    public RegionServerTestMgr() : this(null) { }

    public void Init(IEnumerable<RegionServer> regions, string user_id)
    {
        foreach (var test in regionServerTestDict.Values) test.Close();
        userID = user_id;
        isTesting = false;
        testOverCallback = null;
        regionServerTestDict = [];
        foreach (var region in regions) regionServerTestDict[region.region] = new(region, network);
    }

    /// <summary>Measures all regions anew, unless that is going on already.</summary>
    public bool StartTest(Action? callback)
    {
        Outlog.Debug("StartTest");
        if (isTesting) return false;
        testOverCallback = callback;
        isTesting = true;
        foreach (var test in regionServerTestDict.Values) test.StartTest(userID);
        return true;
    }

    public void Update()
    {
        if (!isTesting) return;
        foreach (var test in regionServerTestDict.Values) test.Update();
        if (!regionServerTestDict.Values.All(test => test.IsTestOver())) return;
        isTesting = false;
        CheckNetResult();
    }

    public void SetSampleData()
    {
        foreach (var test in regionServerTestDict.Values) test.SetSampleData();
    }

    public void CheckNetResult()
    {
        SetSampleData();
        var callback = testOverCallback;
        testOverCallback = null;
        callback?.Invoke();
    }

    public bool IsTesting() => isTesting;
    public bool IsNeedWait() => isTesting && GetTestList().Count == 0;

    /// <summary>The regions that answered, the nearest first.</summary>
    public List<NetTestResult> GetTestList() => [.. regionServerTestDict.Values
        .Where(test => test.GetPing() >= 0)
        .Select(test => new NetTestResult(test.GetRegion(), test.GetPing()))
        .OrderBy(result => result.ping)];

    /// <summary>The ping with the colour markup of the labels.</summary>
    public string GetPingByRegion(string region)
    {
        var ping = regionServerTestDict.TryGetValue(region, out var test) && test.GetPing() >= 0 ? test.GetPing() : UnknownPing;
        var colour = ping switch { <= 100 => "FFFFFF", <= 300 => "FFFF00", _ => "FF0000" };
        return $"[{colour}]{ping}ms[-]";
    }

    /// <summary>A battle with this server fell out of step over UDP.</summary>
    public void SetUDPDisconnectDict(string url)
    {
        var tick = UDPDisconnectDict[url] = network.Now;
        Outlog.Debug($"[SetUDPDisconnectDict] url:{url}, tick:{tick}");
    }

    public bool CanUseUDP(string url)
    {
        if (UDPDisconnectDict.TryGetValue(url, out var tick) && network.Now - tick is var delta and < UdpBan)
        {
            Outlog.Debug($"[CanUseUDP] url:{url}, delta:{delta} no");
            return false;
        }
        Outlog.Debug($"[CanUseUDP] url:{url} yes");
        return true;
    }
}
