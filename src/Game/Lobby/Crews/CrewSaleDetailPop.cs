/*
 * Lets the player choose which crew members of one level leave. Show builds a card and a flag for
 * each key of the level, and a tap merely flips the flag. Confirm writes the flags back into the
 * opener's own list and reports the level, while cancelling leaves that list as it was.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Who of a level leaves, and who is kept.</summary>
public sealed class CrewSaleDetailPop : BasePop
{
    public Label labelTitle = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!, btnCancel = null!;
    public Grid gridSelect = null!;
    public int crewLevel;
    /// <summary>Everybody of the level, and the list of those who leave: it belongs to the opener.</summary>
    public List<string> levelKeys = [];
    public List<string?> selectKeys = [];
    /// <summary>
    /// Flag i belongs to key i of levelKeys, so the two must keep the same order and length.
    /// </summary>
    public readonly List<bool> selectStatus = [];
    Action<int>? callback;

    public void Show(MasterControl mc, List<string?> keys, int level, Action<int> changed)
    {
        SetMasterControl(mc, OverPopup);
        (selectKeys, crewLevel, callback) = (keys, level, changed);
        levelKeys = Owner.GetSelectLevelCrew(level);
        labelTitle.SetText("Details");
        for (var i = 0; i < levelKeys.Count; i++) Add(i);
        gridSelect.Reposition();
        BtnBindChangeEvent(btnConfirm, Confirm);
        BtnBindChangeEvent(btnCancel, Object.Destroy);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    void Add(int i)
    {
        selectStatus.Add(selectKeys.Contains(levelKeys[i]));
        var card = CrewCard.Add(gridSelect.Transform, levelKeys[i], "ItemSelectArchives");
        card.ShowCount(Owner.GetViewCrewQuality(levelKeys[i], Owner.GetViewCrewDic()));
        var mark = card.Child<SceneObject>("SpriteSelectBg/SpriteSelect");
        mark.Active = selectStatus[i];
        BtnBindScrollItemEvent(EventTrigger.Get(card.Object), Color.White, () => mark.Active = selectStatus[i] = !selectStatus[i]);
    }

    void Confirm()
    {
        // The opener holds this same list, so it is refilled in place. Those who stay leave a null
        // at their position: of A, B and C with B marked, the list becomes null, B, null.
        selectKeys.Clear();
        selectKeys.AddRange(levelKeys.Select((key, i) => selectStatus[i] ? key : null));
        callback?.Invoke(crewLevel);
        Object.Destroy();
    }
}
