/*
 * Reveals newly recruited crew members in a timed sequence. Show fills the grid's ready-made cells
 * from the keys, with picture, frame and name hidden, and then starts PlayReward. That coroutine
 * waits for the light, starts one Fall after another, and turns the names on when the last picture
 * is down. The cells read crewKeys, so the list has to be set before they are filled.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Who has come on board: light first, then the faces, names last.</summary>
public sealed class CrewRewardPop : BasePop
{
    const float LightTime = 0.7f, FallTime = 0.3f, FallGap = 0.1f;

    public Label labelTitle = null!;
    public SceneObject animationCrewGain = null!, spriteBg = null!;
    public Grid gridReward = null!;
    public EventTrigger btnConfirm = null!;
    public List<string> crewKeys = [];

    public void Show(MasterControl mc, List<string> keys)
    {
        SetMasterControl(mc, OverPopup);
        crewKeys = keys;
        animationCrewGain.Active = spriteBg.Active = false;
        labelTitle.SetText("Crew recruited");
        // Cells are reused, not created: with 3 keys and 10 cells, cells 3 to 9 are switched off.
        // Keys beyond the last cell are not shown.
        for (var i = 0; i < gridReward.Transform.ChildCount; i++) InitCell(gridReward.Transform.GetChild(i), i);
        gridReward.Reposition();
        // One alone may be larger.
        gridReward.Transform.LocalScale = new(keys.Count == 1 ? 1.3f : 1);
        BtnBindChangeEvent(btnConfirm, Object.Destroy);
        Run(PlayReward());
    }

    void InitCell(Transform cell, int i)
    {
        cell.Object.Active = i < crewKeys.Count;
        if (!cell.Object.Active) return;
        SetArchivesIcon(cell.Child<Transform>("SpriteIcon"), crewKeys[i]);
        var archives = CrewDB.crewDic[crewKeys[i]];
        cell.Child<Label>("LabelName").Text = archives.name;
        cell.Child<Sprite>("SpriteFrame").Color = cell.Child<Sprite>("SpriteFrame/Line").Color = CREW_COLOR[archives.color];
        // Filled in but hidden: Fall turns on the picture and frame, ShowNames the name and its
        // background.
        cell.Child<SceneObject>("SpriteIcon").Active = cell.Child<SceneObject>("SpriteFrame").Active = false;
        ShowNames(cell, false);
    }

    static void ShowNames(Transform cell, bool isOn) =>
        cell.Child<SceneObject>("LabelName").Active = cell.Child<SceneObject>("AnimationCrewBg").Active = isOn;

    IEnumerator<Wait> PlayReward()
    {
        AudioTools.Instance.PlayOE("CrewRevFx");
        animationCrewGain.Active = true;
        yield return Wait.Seconds(LightTime);
        spriteBg.Active = true;
        AudioTools.Instance.PlayOE("CrewRev");
        for (var i = 0; i < crewKeys.Count && i < gridReward.Transform.ChildCount; i++)
        {
            // The next fall does not wait for this one to land. With a gap of 0.1 s and a fall of
            // 0.3 s, the fourth picture starts as the first lands.
            Run(Fall(gridReward.Transform.GetChild(i)));
            yield return Wait.Seconds(FallGap);
        }
        yield return Wait.Seconds(FallTime);
        foreach (var cell in gridReward.Transform.Children) ShowNames(cell, true);
    }

    IEnumerator<Wait> Fall(Transform cell)
    {
        var face = cell.Child<SceneObject>("SpriteIcon");
        face.Active = cell.Child<SceneObject>("SpriteFrame").Active = true;
        face.Transform.LocalScale = new(3, 3, 1);
        TweenScale.Begin(face, FallTime, Vector3.One, Easing.EaseIn);
        // Large as they begin, they would cover each other.
        face.Get<Widget>()!.Alpha = 0;
        // The fade waits 0.15 s and lasts 0.15 s, so the picture is opaque just as it reaches its
        // normal size.
        TweenAlpha.Begin(face, FallTime / 2, 1).Delay = FallTime / 2;
        yield return Wait.Seconds(FallTime);
        cell.LocalScale = new(1.08f, 0.94f, 1);
        TweenScale.Begin(cell.Object, 0.2f, Vector3.One, Easing.BounceIn);
    }
}
