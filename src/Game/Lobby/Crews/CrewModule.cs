/*
 * Hosts the three crew pages under one row of tabs. Show picks the first page, and
 * ForwardSelectMenu replaces the content with the chosen page's prefab, so one page exists at a
 * time and its state is lost on a switch. A coroutine points newcomers to the right tab until the
 * guide is finished.
 */
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>The crews on the ship tab: the decks, everybody there is, and the chests with new people.</summary>
public sealed class CrewModule : BasePop
{
    /// <summary>
    /// Indexed by the tab number, so the order must match the CrewMenu values.
    /// </summary>
    static readonly string[] pages = ["ItemCrewAllot", "ItemCrewArchives", "ItemCrewGain"];

    public Transform itemContent = null!;
    public PageTabs gridTitle = null!;
    public int index = -1;

    public override void Show(MasterControl mc)
    {
        gridTitle.Show(FontDB.CREW_MENU, ForwardSelectMenu);
        RefreshMenuMark();
        // An order of -1 means that no page was asked for, and Max then gives Allocate. The order
        // is cleared afterwards so that it applies to one opening.
        var page = Math.Max(News.Crews.hasOrder, CrewMenu.Allocate);
        News.Crews.hasOrder = -1;
        ForwardSelectMenu(page);
        Run(ShowMenuGuide());
    }

    public override void ForwardSelectMenu(int item)
    {
        index = item;
        gridTitle.Choose(item);
        itemContent.DestroyChildren();
        Open(pages[item], itemContent)?.Show(masterControl);
    }

    public override void RefreshMenuMark() => gridTitle.Mark(static page => page == CrewMenu.Recruit && Owner.CheckCrewHaveFreeGain());

    /// <summary>Newcomers hire somebody first, then put them on deck.</summary>
    IEnumerator<Wait> ShowMenuGuide()
    {
        yield return Wait.Seconds(0.8f);
        while (!Owner.CheckGuideFinish(GameConfig.GUIDE_CREW))
        {
            // The pointer is dropped while the wanted page is already open.
            var wanted = Owner.CheckHasGuideCrew() ? CrewMenu.Allocate : CrewMenu.Recruit;
            ShowItemGuide(index == wanted ? null : gridTitle[wanted]);
            yield return Wait.NextFrame;
        }
    }
}
