using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Says who has won.</summary>
public sealed class GameOverSocreBoard : Component
{
    SceneObject? shown;

    public void SetGameOver(int selfScore, int emyScore)
    {
        var (anim, sound, music) = selfScore > emyScore ? ("VictoryEndAnim", "MatchVictory", "VictoryBg")
            : selfScore < emyScore ? ("DefeatEndAnim", "MatchDefeat", "DefeatBg") : ("DrawEndAnim", "MatchDraw", "DefeatBg");
        shown = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + anim, Transform);
        if (GameConfig.GAME_CONFIG_MODE != GameConfigMode.REVIEW) AudioTools.Instance.PlaySE(sound, null, 0.5f);
        AudioTools.Instance.PlaySE(music);
        AudioTools.Instance.StopBGM();
    }

    public void CloseGameOver() => shown?.Destroy();
}

/// <summary>The winners' ships in line ahead, the best of them last and longest before the camera.</summary>
public sealed class GameOverStage : Component
{
    const int Places = 5;
    const float ShowTime = 6.5f, Apart = 28, baseFov = 38;
    /// <summary>Open water outside the map.</summary>
    static readonly Vector3 stage = new(0, 0, 900);

    public Label mvpTitle = null!, mvpName = null!, mvpClanLabel = null!;
    public Widget mvpIcon = null!;
    public List<Label> shipNames = [];

    protected override void Wake() => Object.Active = false;

    /// <param name="ships">The best one first.</param>
    public void StartGameOverStage(List<PhysicsShipObj> ships, ResultData? mvp, Action finish)
    {
        Object.Active = true;
        mvpIcon.Object.Active = mvp != null;
        mvpTitle.SetText(mvp != null ? "MVP" : "");
        (mvpName.Text, mvpClanLabel.Text) = (mvp?.name ?? "", mvp?.legion ?? "");
        var crews = ships.Take(Places).ToList();
        var bodies = crews.Select((ship, i) => Place(ship, i)).ToList();
        AudioTools.Instance.PlaySE("ShowTime");
        Run(Sail(crews, bodies, finish));
    }

    static ShipBody Place(PhysicsShipObj ship, int place)
    {
        var body = ShipBody.Build(ship.property.basePro, true, null);
        body.ShowSide(ship.team == GameBattle.selfTeamId);
        body.Transform.Position = stage + new Vector3(place % 2 == 0 ? 0 : 13, 0, -place * Apart);
        return body;
    }

    /// <summary>The camera comes down from the line to its head.</summary>
    IEnumerator<Wait> Sail(List<PhysicsShipObj> crews, List<ShipBody> bodies, Action finish)
    {
        var eye = new SceneObject("StageCamera", Stage.Find("Battle")?.Transform);
        var camera = eye.Add<Camera>();
        (camera.Clear, camera.Near, camera.Order) = (ClearMode.Sky, 0.3f, 1);
        if (Stage.Scenery.Sea is { } sea && bodies.Count > 0) sea.Focus = bodies[0].Transform;
        var reach = crews.Count > 0 ? crews[0].property.size.Y : 20;
        for (var i = 0; i < Math.Min(crews.Count, shipNames.Count); i++)
        {
            var who = crews[i].property;
            (shipNames[i].Text, shipNames[i].Color) = ($"{who.nickName}\n{who.legion}".TrimEnd(), crews[i].isPlayer ? ScoreRow.SELF_NAME_COLOR : ScoreRow.ALLY_NAME_COLOR);
        }
        mvpName.Alpha = mvpTitle.Alpha = mvpClanLabel.Alpha = mvpIcon.Alpha = 0;
        for (var time = 0f; time < ShowTime; time += Clock.Delta)
        {
            foreach (var body in bodies)
            {
                body.SetEmit(true, 0.7f);
                body.Transform.Position += new Vector3(0, 0, Clock.Delta * 5);
            }
            var share = Tween.Ease(Easing.EaseInOut, Math.Clamp(time / (ShowTime - 1.5f), 0, 1));
            var head = bodies.Count > 0 ? bodies[0].Transform.Position : stage;
            // It begins with the whole line in view, and ends at the best ship: the larger that is, the further off.
            var (from, to) = (head + new Vector3(-48, 12, 24), head + new Vector3(-0.72f, 0.14f, 0.72f) * reach);
            var look = Vector3.Lerp(head - new Vector3(0, 0, (bodies.Count - 1) * Apart * 0.24f), head + new Vector3(0, 1.5f, 2), share);
            camera.FieldOfView = baseFov * CameraFllow.AspectFactor;
            eye.Transform.Position = Vector3.Lerp(from, to, share);
            eye.Transform.Forward = look - eye.Transform.Position;
            ShowNames(camera, crews, bodies);
            if (time >= ShowTime - 2.6f && mvpName.Alpha == 0)
                foreach (var part in new Widget[] { mvpIcon, mvpTitle, mvpName, mvpClanLabel }) TweenAlpha.Begin(part.Object, 0.4f, 1);
            yield return Wait.NextFrame;
        }
        foreach (var name in shipNames) name.Text = "";
        Object.Active = false;
        finish();
    }

    void ShowNames(Camera camera, List<PhysicsShipObj> crews, List<ShipBody> bodies)
    {
        for (var i = 0; i < shipNames.Count; i++)
        {
            var label = shipNames[i];
            label.Object.Active = i < bodies.Count;
            if (i >= bodies.Count) continue;
            var at = camera.WorldToScreen(bodies[i].Transform.Position + new Vector3(0, crews[i].property.size.Y * 0.13f + 1, 0));
            label.Enabled = at.Z > 0;
            UISys.SetScrPos(label.Transform, at with { Z = 0 });
        }
    }
}
