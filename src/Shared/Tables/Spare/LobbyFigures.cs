namespace Tessarn.Shared.Tables.Spare;

/// <summary>What the lobby's table could be asked besides.</summary>
public static class LobbyFigures
{
    extension(ShipOutside table)
    {
        public int promptInfoCount => table.promptInfo.Count;
        public void SetPromptInfoCount() { }
        /// <summary>Part of the loading road; the tips need nothing done.</summary>
        public void AddOrChangePromptInfo() { }

        public List<ArenaReward> arenaRewards => GameDB.gameBase.ARENA_REWARDS;

        /// <summary>The experience that one captain level takes.</summary>
        public int GetViewCrewExp(int level) => level switch
        {
            0 => table.crewExp[0],
            > 0 when level < table.crewExp.Count => table.crewExp[level] - table.crewExp[level - 1],
            _ => 0,
        };
    }
}
