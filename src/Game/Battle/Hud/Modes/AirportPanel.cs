using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>Two airports, each to be bombarded by the other side.</summary>
public sealed class AirportPanel : ModePanel
{
    public Label airportTime = null!, myAirportHP = null!, otherAirportHP = null!;
    public Sprite myAirportBar = null!, otherAirportBar = null!;
    static readonly NumberTexts shares = new(101, "{0,3}");
    AirportModeObj? airportMode;

    public void Init(AirportModeObj ap, TEAM_TYPE selfTeam) => (airportMode, selfTeamId) = (ap, selfTeam);

    public override void Refresh()
    {
        if (airportMode is not { } mode) return;
        airportTime.Text = FrameToTime(mode.GetRemainingFrame());
        var (own, other) = InViewersOrder(mode.team1Airport, mode.team2Airport);
        Show(own, myAirportHP, myAirportBar);
        Show(other, otherAirportHP, otherAirportBar);

        static void Show(AirportObj airport, Label label, Sprite bar)
        {
            var percent = airport.GetAirportHPPercent();
            (label.Text, bar.FillAmount) = (shares[percent], percent / 100f);
        }
    }
}
