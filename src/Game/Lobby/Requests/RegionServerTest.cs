using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>One region: the way to one of its servers, smoothed from test to test.</summary>
public sealed class RegionServerTest(RegionServer regionServer, Network network)
{
    public const int MAX_PING = 10000;
    public const int DEFAULT_PING = -1;
    public const float ALPHA = 0.125f;

    TestNetwork? testNetwork;
    int ping = DEFAULT_PING;

    public string GetRegion() => regionServer.region;
    public int GetPing() => ping;
    public bool IsTestOver() => testNetwork?.IsTestOver() ?? true;
    public void Update() => testNetwork?.Update();
    public void Close() => testNetwork?.Close();

    public void StartTest(string user_id)
    {
        if (regionServer.servers.Count == 0) return;
        var server = regionServer.servers[Stage.Current.Random.Next(regionServer.servers.Count)];
        testNetwork = new(server.host, server.port, user_id, network);
        testNetwork.Connect();
    }

    public void SetSampleData()
    {
        if (testNetwork != null) UpdatePingValue(testNetwork.GetPingSamples());
    }

    /// <summary>A region that does not answer any more is unknown again, however near it was.</summary>
    public void UpdatePingValue(IReadOnlyCollection<int> samples)
    {
        if (samples.Count == 0)
        {
            ping = DEFAULT_PING;
            return;
        }
        var mean = samples.Sum(sample => (float)Math.Clamp(sample, 0, MAX_PING)) / samples.Count;
        if (ping >= 0) mean = mean * ALPHA + (1 - ALPHA) * ping;
        ping = (int)MathF.Round(mean, MidpointRounding.ToEven);
    }
}
