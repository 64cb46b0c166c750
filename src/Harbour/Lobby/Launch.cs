namespace Tessarn.Harbour.Lobby;

/// <summary>
/// What a developer's launch asks for. It travels at the end of the device id: "+preset" for an account of its own, "@mode" or "@map" for a
/// battle at once.
/// </summary>
readonly record struct Launch(string? Preset, MapInfo? Map)
{
    public static Launch Of(Dictionary<string, string> ids)
    {
        if (!ids.TryGetValue("udId", out var device)) return default;
        MapInfo? map = null;
        if (device.LastIndexOf('@') is > 0 and var at && Wishes.Map(device[(at + 1)..]) is { } wanted)
        {
            map = wanted;
            device = device[..at];
            if (!device.Contains('+')) device += "+regular";
        }
        ids["udId"] = device;
        return new(device.LastIndexOf('+') is > 0 and var plus ? device[(plus + 1)..] : null, map);
    }
}
