using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>By this the top bar was told of what it sees by itself now.</summary>
public static class BarCalls
{
    extension(TopInfo bar) { public void RefreshGemBySpecial() => bar.RefreshGemNotPlay(-1); }
}
