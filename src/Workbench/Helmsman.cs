using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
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

    /// <summary>What the training asks for at the helm, and the key that does it.</summary>
    static readonly Dictionary<string, Key> helmLessons = new()
    {
        [BattleGuide.SetSail] = Key.W, [BattleGuide.Forward] = Key.W, [BattleGuide.Stop] = Key.S,
        [BattleGuide.Left] = Key.A, [BattleGuide.Right] = Key.D,
    };
    const string Talk = "Guide/Top/Words/Talk/Box/";

    /// <summary>What a battle ends with.</summary>
    static readonly string[] results = ["PopReward(Clone)/BtnClose", "PopScoreTotal(Clone)/BtnClose"];

    readonly HashSet<Key> held = [];
    double fireAt;

    /// <summary>Leaves the officer without an answer, and only does what he asks for.</summary>
    public bool IsSilent { get; init; }
    /// <summary>How far the mouse moves in a frame, in pixels.</summary>
    public float MouseReach { get; init; } = 160;

    Stage Stage => game.Stage;
    static GameBattle? Battle => GameCore.Instance.GetGameBattle();

    public void Play(float seconds) => game.PlayUntil(() => { Play(); return false; }, seconds);

    /// <summary>Once a frame.</summary>
    public void Play()
    {
        if (Stage.FindAny<SelectShipPanel>() is { } choice) { ChooseShip(choice); return; }
        if (Battle is not { state: BattleState.RUN_GAME, remoteWorld: { } world }) { Hold(); Answer(); return; }
        if (Answer()) { Hold(); return; }
        var asked = Task != "" ? Task : Words;
        if (helmLessons.Keys.FirstOrDefault(lesson => TextTool.Instance.LanguageForUI(lesson) == asked) is { } lesson) Hold(helmLessons[lesson]);
        else Fight(world, world.selfShip);
    }

    /// <summary>Confirms the ship that is proposed, or else chooses the strongest.</summary>
    void ChooseShip(SelectShipPanel choice)
    {
        // Its first frame draws the team.
        if (choice.allyInfo.Count == 0 || choice.GetConfirmState()) return;
        var first = choice.scrollShip.Transform.Find("GridShip")!.GetChild(0);
        if (choice.selectShipIndex < 0) game.Hand.Tap($"ScrollShip/GridShip/{first.Name}/ItemSelect");
        else if (choice.btnConfirm.Object.Get<BoxCollider>()!.Enabled) game.Hand.Tap("BtnConfirm");
    }

    Transform? Interface => Stage.Find("UI Root")?.Transform;

    /// <summary>What the training wants now; empty in any other battle.</summary>
    string Task => Interface?.Find("Guide/Top/Words/Task") is { LocalScale.X: > 0.5f } tip ? tip.Child<Label>("Label").Text : "";

    /// <summary>What the officer says.</summary>
    string Words => Interface?.Find(Talk + "Text")?.Object is { IsActive: true } words ? words.Get<Label>()!.Text : "";

    /// <summary>Touches whatever waits for an answer.</summary>
    bool Answer()
    {
        string[] answers = IsSilent ? results : [Talk + "ProcGuideCb", .. results];
        if (answers.FirstOrDefault(path => Interface?.Find(path)?.Object.IsActive == true) is not { } answer) return false;
        game.Hand.Tap("UI Root/" + answer);
        return true;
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
        foreach (var key in held.ToArray())
            if (!keys.Contains(key))
            {
                held.Remove(key);
                Stage.Keyboard.Release(key);
            }
        foreach (var key in keys) if (held.Add(key)) Stage.Keyboard.Press(key);
    }
}
