using System.Globalization;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Spare;

/// <summary>What a battle could be asked and told besides.</summary>
public static class BattleQuestions
{
    extension(GameBattle)
    {
        public static int matchPoint => BattleContext.Current.MatchPoint;
        public static int remoteStop => BattleContext.Current.RemoteStop;
        public static List<Vector2>? escorts => BattleContext.Current.Escorts;
    }

    extension(ViewShipObj ship)
    {
        public Transform? GetCannonTransById(int id) => ship.GetCannonById(id)?.trans;
    }

    extension(ShowFps figures)
    {
        public float GetFps() => ShowFps.f_Fps;
        public void Switch() => GameConfig.SHOWPROFILER = !GameConfig.SHOWPROFILER;
    }

    extension(GameCore)
    {
        /// <summary>Keeps which of two ways to steer by touch was chosen.</summary>
        public static void ChangeControl(int i) => TessarnFileMgr.Instance.SaveControlMode(i.ToString(CultureInfo.InvariantCulture));
    }

    extension(BatUISource hud)
    {
        public void Mode1() => hud.ChooseMode(1);
        public void Mode2() => hud.ChooseMode(0);

        void ChooseMode(int saved)
        {
            hud.pc.Reset();
            GameCore.ChangeControl(saved);
        }
    }
}

/// <summary>The points that both sides have won, in the viewer's order, for an interface that shows them.</summary>
public sealed class MatchScore
{
    public int selfTeamScore { get; private set; }
    public int emyTeamScore { get; private set; }

    public void StartRun(PB_TN_SC_DynamicGameInfo info) => (selfTeamScore, emyTeamScore) =
        GameBattle.selfTeamId == TEAM_TYPE.TEAM_1 ? ((int)info.team1_score, (int)info.team2_score) : ((int)info.team2_score, (int)info.team1_score);

    /// <summary>Listens to the world's <see cref="RemoteWorld.matchPoint"/>.</summary>
    public void AddMatchPoint(TEAM_TYPE team)
    {
        Outlog.Debug($"tid = {team} matchpoint = {GameBattle.matchPoint}");
        if (team == GameBattle.selfTeamId) selfTeamScore = Math.Min(selfTeamScore + 1, GameBattle.matchPoint);
        else emyTeamScore = Math.Min(emyTeamScore + 1, GameBattle.matchPoint);
    }
}
