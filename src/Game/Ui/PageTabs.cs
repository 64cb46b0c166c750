/*
 * Treats each child of its transform as one page's tab, so a tab's place among the children is its
 * page number. A press only runs the callback given to Show; the look changes when Choose is
 * called.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>The tabs of a screen's pages. The chosen one wears its pressed picture, and each can carry a mark.</summary>
public sealed class PageTabs : Component
{
    public Transform this[int page] => Transform.GetChild(page);

    public void Show(IReadOnlyList<string> titles, Action<int> choose)
    {
        // Needs a title for each child.
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            // A copy for the closure: the loop shares one i, which ends at ChildCount.
            var page = i;
            this[page].Child<Label>("LabelTitleName").SetText(titles[page]);
            BasePanel.OnPress(EventTrigger.Get(this[page].Object), () => choose(page));
        }
    }

    public void Choose(int page)
    {
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var (tab, isChosen) = (this[i], i == page);
            var sprite = tab.Object.Get<Sprite>()!;
            tab.Object.Get<BoxCollider>()!.Enabled = !isChosen;
            // Swaps only the last letter, so "key_n" becomes "key_p"; an empty name throws.
            sprite.SpriteName = sprite.SpriteName[..^1] + (isChosen ? 'p' : 'n');
            tab.Child<Label>("LabelTitleName").Color = isChosen ? BasePanel.MENU_PRESS_COLOR : BasePanel.MENU_NORMAL_COLOR;
        }
    }

    public void Mark(Func<int, bool> hasNews)
    {
        for (var i = 0; i < Transform.ChildCount; i++) this[i].Child<SceneObject>("SpriteMark").Active = hasNews(i);
    }
}
