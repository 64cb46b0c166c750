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

    ModePanel[] ModePanels => [tdmTrans, foothTrans, escortTrans, assaultTrans, airportTrans];

    public void SetBattleMode(GAME_MODE mode)
    {
        ModePanel? shown = mode switch
        {
            GAME_MODE.GM_Teamdeath => tdmTrans,
            GAME_MODE.GM_CapturePoint or GAME_MODE.GM_Guide => foothTrans,
            GAME_MODE.GM_Escort => escortTrans,
            GAME_MODE.GM_Assault => assaultTrans,
            GAME_MODE.GM_Airport => airportTrans,
            _ => null,
        };
        if (shown != null) shown.Object.Active = true;
    }

    public void UpdateModePanel(GAME_MODE mode, PB_TN_SC_GameOver? over)
    {
        switch (mode)
        {
            case GAME_MODE.GM_Teamdeath: UpdateTeamdeathUI(); break;
            case GAME_MODE.GM_CapturePoint or GAME_MODE.GM_Guide when over != null: ShowFinalFoothUI(over); break;
            case GAME_MODE.GM_CapturePoint or GAME_MODE.GM_Guide: UpdateFoothUI(); break;
            case GAME_MODE.GM_Escort when over != null: ShowFinalEscortUI(); break;
            case GAME_MODE.GM_Escort: UpdateEscortUI(); break;
            case GAME_MODE.GM_Assault: UpdateAssaultPointUI(); break;
            case GAME_MODE.GM_Airport: UpdateAirportModeUI(); break;
        }
    }

    public void InitTDMObj(TeamdeathObj match, TEAM_TYPE selfTeam) => tdmTrans.Init(match, selfTeam);
    public void UpdateTeamdeathUI() => tdmTrans.Refresh();
    public void InitFoothUI(FootholdObj point, TEAM_TYPE selfTeam) => foothTrans.Init(point, selfTeam);
    public void UpdateFoothUI() => foothTrans.Refresh();
    public void ShowFinalFoothUI(PB_TN_SC_GameOver over) => foothTrans.ShowFinal(over);
    public void InitEscortUI(PhysicsPayloadObj payload, TEAM_TYPE selfTeam) => escortTrans.Init(payload, selfTeam);
    public void UpdateEscortUI() => escortTrans.Refresh();
    public void ShowFinalEscortUI() => escortTrans.ShowFinal();
    public void InitAssaultPointUI(AssaultPointObj point, TEAM_TYPE selfTeam) => assaultTrans.Init(point, selfTeam);
    public void UpdateAssaultPointUI() => assaultTrans.Refresh();
    public void UpdateAirportModeUI() => airportTrans.Refresh();

    public void InitAirportMode(AirportModeObj airports, TEAM_TYPE selfTeam)
    {
        airportTrans.Init(airports, selfTeam);
        battleMap.SetAirportInfo(airports);
    }
}
