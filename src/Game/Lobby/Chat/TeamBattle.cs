using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>The ways into a team and out of it. While an answer is awaited a placeholder keeps the player from a second team.</summary>
static class TeamBattle
{
    static GameCore Core => GameCore.Instance;
    static Player Own => Core.pd!;
    static Dock Dock => Own.dock;

    public static void Create(string pwd, Action done)
    {
        Core.JoinTeam("readyTeam");
        RerodeviIO.N_CreateTeamMsg(reply =>
        {
            if (reply is { success: true }) Core.JoinTeam(reply.teamId!);
            else Core.LeaveTeam(null);
            done();
        }, Own.id, Dock.current, Dock.GetCurrentDeck(), pwd);
    }

    /// <param name="joined">Hears of the team as it is then.</param>
    public static void Join(TeamBattleMsg team, string pwd, Action<TeamBattleMsg> joined)
    {
        Core.JoinTeam("tempID");
        RerodeviIO.N_JoinTeamMsg(reply =>
        {
            if (reply is not { success: true }) Core.LeaveTeam(null);
            else
            {
                Core.JoinTeam(reply.teamId!);
                joined(reply);
            }
        }, Own.id, Dock.current, team.teamId!, team.idx, Dock.GetCurrentDeck(), pwd);
    }

    /// <param name="left">Hears of the team as it is without the player.</param>
    public static void Leave(TeamBattleMsg team, Action<TeamBattleMsg> left) => RerodeviIO.N_LeaveTeamMsg(reply =>
    {
        Core.LeaveTeam(null);
        if (reply is not { success: true }) return;
        // Its battle has begun: whoever leaves too late comes along.
        if (reply.isBattle) Core.ReadyToBattle();
        else left(reply);
    }, Own.id, team.idx, team.teamId!);

    /// <summary>The leader takes the team into battle. The server's line about it may be here first.</summary>
    public static void Start(TeamBattleMsg team, Action<bool> answered) => RerodeviIO.TeamMatchMsg(isStarted =>
    {
        if (isStarted) Core.StartTeamBattle(team.teamId!);
        answered(isStarted);
    }, team.teamId!, team.idx);

    public static string GetArenaDescByJoinTeam(int leader)
    {
        var (first, last) = (Math.Max(leader - 2, 1), Math.Min(Own.clientConfig.arenaLevel, leader + 2));
        return string.Join(',', Enumerable.Range(first, Math.Max(0, last - first + 1)).Select(BasePanel.GetArenaName));
    }
}
