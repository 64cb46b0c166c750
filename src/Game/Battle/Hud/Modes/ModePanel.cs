using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Hud.Modes;

/// <summary>What stands at the top of the screen: how far the battle's task is done. One for each kind of battle.</summary>
public abstract class ModePanel : Component
{
    /// <summary>The time that is added while a task is contested at the end.</summary>
    public Sprite? foothTimeAdd;
    protected TEAM_TYPE selfTeamId;

    protected BatUISource Hud => field ??= Object.GetAbove<BatUISource>()!;
    protected bool IsAttacker => selfTeamId == TEAM_TYPE.TEAM_1;
    protected Color SideColor(TEAM_TYPE team) => SideColors.Of(team == selfTeamId);

    /// <summary>What the two teams have, the viewer's first.</summary>
    protected (T Own, T Other) InViewersOrder<T>(T team1, T team2) => selfTeamId == TEAM_TYPE.TEAM_1 ? (team1, team2) : (team2, team1);

    protected void ShowOvertime(bool shown, bool isFull, float share)
    {
        if (foothTimeAdd == null) return;
        foothTimeAdd.Object.Active = shown;
        foothTimeAdd.FillAmount = isFull ? 1 : share;
    }

    /// <summary>Ten times a second while the battle runs.</summary>
    public abstract void Refresh();
    /// <summary>The battle has ended with this result.</summary>
    public virtual void ShowFinal(PB_TN_SC_GameOver over) => Refresh();
    /// <summary>The battle is over: what still runs stops.</summary>
    public virtual void HideMoving() => ShowOvertime(false, false, 0);

    static readonly NumberTexts times = new(3600, GameTime.MinutesSeconds), percents = new(101, "{0}%");

    /// <summary>Whole seconds, rounded up.</summary>
    public static string FrameToTime(int frame) => times[(int)MathF.Ceiling((float)frame / GameConfig.PHYSIC_FRAME)];

    protected static string Percent(float share) => share < 0.01f ? "" : percents[(int)(share * 100)];

    /// <summary>A text with a figure in it, which is made anew only with another figure.</summary>
    protected static void Say(Label label, string key, string figure)
    {
        if (label.keyText != key || label.valueObj is not [string shown] || shown != figure) label.SetText(key, figure);
    }

    /// <summary>A stop on a way pulses while it is close ahead.</summary>
    protected static void Pulse(Sprite stop)
    {
        TweenScale.Begin(stop.Object, 0.5f, new(1.5f));
        TweenAlpha.Begin(stop.Object, 0.5f, 0.5f).Repeat = Repeat.PingPong;
    }

    protected static void Rest(Sprite stop, Color color)
    {
        TweenScale.Begin(stop.Object, 0.5f, Vector3.One);
        TweenAlpha.Begin(stop.Object, 0, 1);
        stop.Color = color;
    }
}
