using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Account.Spare;

/// <summary>What an account could be asked besides.</summary>
public static class AccountQuestions
{
    extension(Caption captain)
    {
        public int GetViewExp() => captain.exp - ExpOf(captain.level);

        /// <summary>The steps that the bar has to move since it was last seen, each worth ten points.</summary>
        public int GetViewExpDiff(int beginExp, int beginLevel) => (int)MathF.Ceiling((captain.level > 0 ? captain.exp - beginExp - ExpOf(beginLevel) : captain.exp) / 10f);

        public string GetNextLevelText() => "Lv." + (captain.level + 1);
    }

    static int ExpOf(int level) => level > 0 ? ShipOutsideDB.shipOutside!.crewExp[level - 1] : 0;

    extension(PassInfo pass)
    {
        public bool CheckIsWholePass() => pass.gold_pass && pass.diamond_pass;
        public bool CheckIsFreePass() => !pass.gold_pass && !pass.diamond_pass;
        public bool CheckIsGoldPass() => pass.gold_pass && !pass.diamond_pass;
        public bool CheckIsDiamondPass() => pass.diamond_pass && !pass.gold_pass;
    }

    extension(JobAdapter ranks)
    {
        public bool MatchJob(int jobIndex, int jobIndex2) => ranks.GetRealJobIndex(jobIndex) >= ranks.GetRealJobIndex(jobIndex2);
        /// <summary>May be lifted by whoever leads.</summary>
        public bool CanPromoteJob(int jobIndex) => ClanRank.MayMove(ClanRank.ViceCommander, Known(jobIndex), ranks.GetPromoteJobIndex(jobIndex));
        public int GetPromoteJobIndex(int jobIndex) => ClanRank.Above(Known(jobIndex));
        public int GetDemoteJobIndex(int jobIndex) => ClanRank.Below(Known(jobIndex));
        public string GetPromoteJobName(int jobIndex) => ranks.GetJobName(ranks.GetPromoteJobIndex(jobIndex));
        public string GetDemoteJobName(int jobIndex) => ranks.GetJobName(ranks.GetDemoteJobIndex(jobIndex));
    }

    static int Known(int jobIndex) => ClanRank.Height(jobIndex) < 0 ? ClanRank.Recruit : jobIndex;
}
