using Tessarn.Game.Battle.Hud.Modes;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>The five panels at the top, of which a battle shows one.</summary>
partial class BatUISource
{
    public Transform topModeTrans = null!;
    public TeamdeathPanel tdmTrans = null!;
    public FoothPanel foothTrans = null!;
    public EscortPanel escortTrans = null!;
    public AssaultPanel assaultTrans = null!;
    public AirportPanel airportTrans = null!;

    ModePanel? PanelOf(GAME_MODE mode) => mode switch
    {
        GAME_MODE.GM_Teamdeath => tdmTrans,
        GAME_MODE.GM_CapturePoint or GAME_MODE.GM_Guide => foothTrans,
        GAME_MODE.GM_Escort => escortTrans,
        GAME_MODE.GM_Assault => assaultTrans,
        GAME_MODE.GM_Airport => airportTrans,
        _ => null,
    };

    public void SetBattleMode(GAME_MODE mode) { if (PanelOf(mode) is { } panel) panel.Object.Active = true; }

    public void UpdateModePanel(GAME_MODE mode, PB_TN_SC_GameOver? over)
    {
        if (over == null) PanelOf(mode)?.Refresh();
        else PanelOf(mode)?.ShowFinal(over);
    }

    public void InitTDMObj(TeamdeathObj match, TEAM_TYPE selfTeam) => tdmTrans.Init(match, selfTeam);
    public void InitFoothUI(FootholdObj point, TEAM_TYPE selfTeam) => foothTrans.Init(point, selfTeam);
    public void InitEscortUI(PhysicsPayloadObj payload, TEAM_TYPE selfTeam) => escortTrans.Init(payload, selfTeam);
    public void InitAssaultPointUI(AssaultPointObj point, TEAM_TYPE selfTeam) => assaultTrans.Init(point, selfTeam);

    public void InitAirportMode(AirportModeObj airports, TEAM_TYPE selfTeam)
    {
        airportTrans.Init(airports, selfTeam);
        battleMap.SetAirportInfo(airports);
    }
}
