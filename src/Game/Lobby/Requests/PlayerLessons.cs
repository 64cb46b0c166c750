using Tessarn.Game.Platform;

namespace Tessarn.Game.Lobby.Requests;

public static class PlayerLessons
{
    extension(Player player)
    {
        /// <summary>A lesson has been learnt: the account remembers it, here and on the server.</summary>
        public void FinishLesson(string lesson)
        {
            if (player.CheckGuideFinish(lesson)) return;
            player.SetGameGuide(lesson);
            RerodeviIO.ChangeGuideMsg(null, player.id, player.gameNewGuide!);
            if (StepOf(lesson) is { } step) TalkingDataReport.Instance.PlayerGuideRecord(player.id, player.name, step);
        }
    }

    /// <summary>What the reports call a lesson of the lobby.</summary>
    static string? StepOf(string lesson) => lesson switch
    {
        GameConfig.GUIDE_CHEST_UNLOCK => TalkingDataReport.OUTSIDE_GUIDE_UNLOCK_CHEST,
        GameConfig.GUIDE_CHEST_OPEN => TalkingDataReport.OUTSIDE_GUIDE_OPEN_CHEST,
        GameConfig.GUIDE_SHIP_ENHANCE => TalkingDataReport.OUTSIDE_GUIDE_ENHANCE_SHIP,
        GameConfig.GUIDE_BATTLE => TalkingDataReport.OUTSIDE_GUIDE_BATTLE,
        GameConfig.GUIDE_CHANGE_NAME => TalkingDataReport.OUTSIDE_GUIDE_CHANGE_NAME,
        GameConfig.GUIDE_SHIP_UPGRADE => TalkingDataReport.OUTSIDE_GUIDE_UPGRADE_SHIP,
        GameConfig.GUIDE_SHIP_BUILD => TalkingDataReport.OUTSIDE_GUIDE_BUILD_SHIP,
        GameConfig.GUIDE_LEGION => TalkingDataReport.OUTSIDE_GUIDE_UNLOCK_LEGION,
        _ => null,
    };
}
