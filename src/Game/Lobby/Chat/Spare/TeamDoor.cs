using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>Who may come into a team, beyond its league.</summary>
public static class TeamDoor
{
    extension(N_TeamBattleBox team)
    {
        public void CheckPassword(string pwd)
        {
            if (pwd == ((TeamBattleMsg)team.GetRawData()).GetPassWord()) team.ConfirmJoinTeam(pwd);
            else team.ShowLabelWarn("ROOM_PASSWORD_ERROR");
        }

        /// <summary>Whether the next team is open to players of every region.</summary>
        public static void SelectRegion()
        {
            var player = GameCore.Instance.pd!;
            player.SetMatchRegion(player.CheckIsLocal() ? GameConfig.MATCH_GLOBAL : GameConfig.MATCH_LOCAL);
        }
    }
}
