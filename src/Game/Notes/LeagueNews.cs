namespace Tessarn.Game.Notes;

/// <summary>For the boards of the leagues.</summary>
public sealed class LeagueNews
{
    /// <summary>When the season ends, by the server's clock; 0 until a board has told it.</summary>
    public long my_end_time, legion_end_time;
    /// <summary>Leagues climbed or lost by the last battle.</summary>
    public int arenaUp;
}
