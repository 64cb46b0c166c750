/*
 * Opens the replay toolbar, the reward and score windows and the border setting with made-up
 * results, so no battle has to be fought first.
 */
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ItemReplayToolbar(MasterControl lobby) => Alone<ReplayToolbarModules>(lobby).Show(new GameReplay(""));
    public static void PopReward(MasterControl lobby) =>
        Make<RewardPop>(lobby).Show(new() { win = 1, rank = 44, mvp = true }, new(120, false, new() { quality = 2, arena = 3 }), static () => { });
    /// <summary>
    /// The same window as PopReward. The result leaves win at its default of 0, takes 13 off the
    /// rank and brings no chest.
    /// </summary>
    public static void PopRewardLost(MasterControl lobby) =>
        Make<RewardPop>(lobby, "PopReward").Show(new() { rank = -13 }, new(-1, false, null), static () => { });
    public static void PopScoreTotal(MasterControl lobby) =>
        Make<ScoreTotalPop>(lobby).Show(new([.. Fleet(TEAM_TYPE.TEAM_1)], [.. Fleet(TEAM_TYPE.TEAM_2)], 40, 31, 340), true);
    public static void SettingBorder(MasterControl lobby) => Make<SettingBorder>(lobby).Init(static () => { }, static () => { });
}
