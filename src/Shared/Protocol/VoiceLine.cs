namespace Tessarn.Shared.Protocol;

/// <summary>The web socket on which a team talks. The servers write in front of each packet who speaks.</summary>
public static class VoiceLine
{
    public const string Path = "/voice/";
    public const int LongestPacket = 400;
}
