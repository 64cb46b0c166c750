using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Services;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench;

/// <summary>Plays a battle with keys and mouse as a person would: reads what the interface asks for, looks, steers and fires.</summary>
sealed class Helmsman(DrivenGame game)
{
    const float FireEvery = 0.6f, Aimed = 0.06f, PixelsOfRadian = 900;

    static readonly (string Task, Key Key)[] helmLesson = [("You are born as a captain.\nNow we will learn how to [F8EF8CFF]move[-] your ship.", Key.W), ("Move Forward", Key.W), ("Move Left", Key.A), ("Move Right", Key.D), ("Stop Ship", Key.S)];

    readonly HashSet<Key> held = [];
    double fireAt;

    /// <summary>Leaves the officer without an answer, and only does what he asks for.</summary>
    public bool IsSilent { get; init; }
    /// <summary>How far the mouse moves in a frame, in pixels.</summary>
    public float MouseReach { get; init; } = 160;

    Stage Stage => game.Stage;
    static GameBattle? Battle => GameCore.Instance.GetGameBattle();

    /// <summary>Once a frame.</summary>
    public void Play()
    {
        if (Stage.FindAny<SelectShipPanel>() is { } choice) { ChooseShip(choice); return; }
        if (Battle is not { state: BattleState.RUN_GAME, remoteWorld: { } world }) { Hold(); Answer(); return; }
        if (Answer()) { Hold(); return; }
        var own = world.selfShip;
        if (helmLesson.FirstOrDefault(lesson => TextTool.Instance.LanguageForUI(lesson.Task) == (Task != "" ? Task : Words)) is { Task: not null } lesson) Hold(lesson.Key);
        else Fight(world, own);
    }

    /// <summary>Confirms the ship that is proposed, or else chooses the strongest.</summary>
    void ChooseShip(SelectShipPanel choice)
    {
        // Its first frame draws the team.
        if (choice.allyInfo.Count == 0 || choice.GetConfirmState()) return;
        if (choice.selectShipIndex < 0) game.Hand.Tap($"ScrollShip/GridShip/{choice.scrollShip.Transform.Find("GridShip")!.GetChild(0).Name}/ItemSelect");
        else if (choice.btnConfirm.Object.Get<BoxCollider>()!.Enabled) game.Hand.Tap("BtnConfirm");
    }

    /// <summary>What the training wants now; empty in any other battle.</summary>
    string Task => Stage.Find("UI Root")?.Transform.Find("Guide/Top/Words/Task") is { LocalScale.X: > 0.5f } tip ? tip.Find("Label")?.Object.Get<Label>()?.Text ?? "" : "";

    string Words => Stage.Find("UI Root")?.Transform.Find("Guide/Top/Words/Talk/Box/Text")?.Object is { IsActive: true } words ? words.Get<Label>()!.Text : "";

    /// <summary>Touches whatever waits for an answer.</summary>
    bool Answer()
    {
        if (Stage.Find("UI Root")?.Transform is not { } root) return false;
        foreach (var path in new[] { "Guide/Top/Words/Talk/Box/ProcGuideCb", "PopReward(Clone)/BtnClose", "PopScoreTotal(Clone)/BtnClose" })
        {
            if (root.Find(path)?.Object is not { IsActive: true } || IsSilent && path.EndsWith("ProcGuideCb", StringComparison.Ordinal)) continue;
            game.Hand.Tap("UI Root/" + path);
            return true;
        }
        return false;
    }

    void Fight(RemoteWorld world, PhysicsShipObj own)
    {
        if (world.ships.FindAll(ship => ship.team != own.team && !ship.IsDead()) is not { Count: > 0 } enemies)
        {
            if (world.foothodObjs is [var point, ..]) SailTo(own, new(point.x, point.y));
            else Hold();
            return;
        }
        var enemy = enemies.MinBy(ship => Vector2.Distance(ship.GetPos(), own.GetPos()))!;
        var isAimed = LookAt(enemy.GetPos() - own.GetPos());
        var isFar = Vector2.Distance(enemy.GetPos(), own.GetPos()) > 110;
        if (isFar && Task == "") SailTo(own, enemy.GetPos());
        else Hold();
        if (Stage.Clock.Time < fireAt) return;
        fireAt = Stage.Clock.Time + FireEvery;
        // Guns follow what is locked, torpedoes run where the view points.
        if (isAimed || Battle!.viWorld.IsEnemyShipLocked) Click(Key.MouseLeft);
        if (isAimed) Click(Key.MouseRight);
    }

    void Click(Key trigger)
    {
        Stage.Keyboard.Press(trigger);
        Stage.Keyboard.Release(trigger);
    }

    /// <summary>Turns the view; true once it points there.</summary>
    public bool LookAt(Vector2 way)
    {
        var off = MathF.IEEERemainder(MathF.Atan2(way.X, way.Y) - Battle!.camFllow.targetRotAngle, MathF.Tau);
        Stage.Pointers.Turn(new(Math.Clamp(off * PixelsOfRadian, -MouseReach, MouseReach), 0));
        return MathF.Abs(off) < Aimed;
    }

    void SailTo(PhysicsShipObj own, Vector2 goal)
    {
        var way = goal - own.GetPos();
        if (way.Length() < 12) { Hold(Key.S); return; }
        var ahead = own.box2d.bodyForward;
        var off = MathF.Atan2(ahead.Y * way.X - ahead.X * way.Y, Vector2.Dot(ahead, way));
        Hold(MathF.Abs(off) < 0.15f ? Key.W : off > 0 ? Key.D : Key.A);
    }

    void Hold(params ReadOnlySpan<Key> keys)
    {
        foreach (var key in held.ToArray()) if (!keys.Contains(key)) { held.Remove(key); Stage.Keyboard.Release(key); }
        foreach (var key in keys) if (held.Add(key)) Stage.Keyboard.Press(key);
    }
}
