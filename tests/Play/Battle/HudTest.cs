using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform;

namespace Tessarn.Tests.Play.Battle;

/// <summary>The battle's interface by itself, fed by hand.</summary>
public abstract class HudTest : PlayTest
{
    protected readonly Stage stage;
    protected readonly BatUISource hud;

    protected HudTest()
    {
        Floors.Register();
        stage = new Stage(Clock.Driven(), Content.Default()) { OnFault = static (fault, where) => throw new InvalidOperationException(where, fault) };
        NativeMgr.Instance.Init();
        GameCore.Instance.pd = new() { level = 4, statistic = new() };
        hud = stage.Content.Instantiate("Prefab/BattleHud", null)!.Get<BatUISource>()!;
        Play(0.1);
    }

    protected void Play(double seconds) { for (var left = seconds; left > 1e-6; left -= 1 / 30.0) stage.Frame(1 / 30.0); }

    protected static BattleFigures Figures(int level = 1, int reborn = -1) => new(reborn, level, 3, 1, 4, 12, 7);

    protected static (float Left, float Right) Edges(Widget part)
    {
        var at = part.Transform.LocalPosition.X;
        return (at + part.Min.X, at + part.Max.X);
    }
}
