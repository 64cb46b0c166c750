using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>The crews on the ship tab: the decks, everybody there is, and the chests with new people.</summary>
public sealed class CrewModule : BasePop
{
    const int menuAllotIndex = 0, menuGainIndex = 2;
    const string MENU_PRESS = "top_menu_btn_p", MENU_NORMAL = "top_menu_btn_n";
    static readonly Color CREW_MENU_PRESS_COLOR = Color.White, CREW_MENU_NORMAL_COLOR = Color.Palette["ice"];
    static readonly string[] pages = ["ItemCrewAllot", "ItemCrewArchives", "ItemCrewGain"];

    public Transform itemContent = null!, gridTitle = null!;
    public int index = -1;
    public bool isGuideShow;

    /// <summary>The page that it opens with; −1 for the decks.</summary>
    public static ref int hasOrder => ref News.Crews.hasOrder;
    public static ref bool needRefreshMark => ref News.Crews.needRefreshMark;

    protected override string GetChildPoolName() => "CrewModule";

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, 0);
        for (var i = 0; i < gridTitle.ChildCount; i++) BindTitle(gridTitle.GetChild(i), i);
        RefreshMenuMark();
        var page = Math.Max(hasOrder, menuAllotIndex);
        hasOrder = -1;
        ForwardSelectMenu(page);
        Run(ShowMenuGuide());
    }

    void BindTitle(Transform title, int menu)
    {
        title.Child<Label>("LabelTitleName").SetText(FontDB.CREW_MENU[menu]);
        EventTrigger.Get(title.Object).onPress.Add(() =>
        {
            AudioTools.Instance.PlayOE("ClickBtn");
            ForwardSelectMenu(menu);
        });
    }

    public override void ForwardSelectMenu(int item)
    {
        index = item;
        for (var i = 0; i < gridTitle.ChildCount; i++)
        {
            var (title, isChosen) = (gridTitle.GetChild(i), i == item);
            title.Object.Get<BoxCollider>()!.Enabled = !isChosen;
            title.Object.Get<Sprite>()!.SpriteName = isChosen ? MENU_PRESS : MENU_NORMAL;
            title.Child<Label>("LabelTitleName").Color = isChosen ? CREW_MENU_PRESS_COLOR : CREW_MENU_NORMAL_COLOR;
        }
        foreach (var old in itemContent.Children.ToArray()) old.Object.Destroy();
        Open(pages[item], itemContent)?.Show(masterControl!);
    }

    public override void RefreshMenuMark()
    {
        for (var i = 0; i < gridTitle.ChildCount; i++)
            gridTitle.GetChild(i).Child<SceneObject>("SpriteMark").Active = i == menuGainIndex && Owner.CheckCrewHaveFreeGain();
    }

    /// <summary>Newcomers hire somebody first, then put them on deck.</summary>
    IEnumerator<Wait> ShowMenuGuide()
    {
        yield return Wait.Seconds(0.8f);
        while (!Owner.CheckGuideFinish(GameConfig.GUIDE_CREW))
        {
            var wanted = Owner.CheckHasGuideCrew() ? menuAllotIndex : menuGainIndex;
            if (index != wanted && !isGuideShow) ShowItemGuide(gridTitle.GetChild(wanted), default, true);
            if (index == wanted && isGuideShow) HideItemGuide();
            isGuideShow = index != wanted;
            yield return Wait.NextFrame;
        }
    }
}
