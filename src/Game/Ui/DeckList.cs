using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>The player's crew decks behind the button that names the chosen one. The next press anywhere closes them.</summary>
public sealed class DeckList : BasePanel, IKeyTarget
{
    public EventTrigger btnSelect = null!;
    public SceneObject itemSelect = null!;
    public Transform gridDeck = null!;
    /// <summary>They are open; a screen may keep them so.</summary>
    public bool decksHasShow, decksUnableHide;
    long toggledIn;

    /// <param name="choose">A deck was pressed.</param>
    /// <param name="useKey">The key at its end was pressed.</param>
    public void Show(int count, Action<int> choose, Action<int> useKey)
    {
        ShowDecks(false);
        BtnBindEvent(btnSelect, () => ShowDecks(true));
        for (var i = 0; i < gridDeck.ChildCount; i++)
        {
            var (deck, row) = (i, gridDeck.GetChild(i));
            row.Object.Active = deck < count;
            OnPress(EventTrigger.Get(row.Object), () => choose(deck));
            OnPress(KeyOf(deck), () => useKey(deck));
        }
        gridDeck.Object.Get<Layout>()?.Reposition();
    }

    public EventTrigger KeyOf(int deck) => gridDeck.GetChild(deck).Child<EventTrigger>("BtnEdit");

    public void Refresh(int chosen)
    {
        btnSelect.Child<Label>("LabelBN").Text = GetViewDeckName(chosen);
        for (var deck = 0; deck < gridDeck.ChildCount; deck++)
        {
            if (gridDeck.GetChild(deck) is not { Object.Active: true } row) continue;
            row.Object.Get<Sprite>()!.SpriteName = deck == chosen ? "sailor_page_1" : "sailor_page_0";
            row.Child<Label>("LabelName").Text = GetViewDeckName(deck);
        }
    }

    void ShowDecks(bool isOpen)
    {
        itemSelect.Active = decksHasShow = isOpen;
        toggledIn = Clock.Frame;
        if (isOpen) Stage.Keyboard.Listen(this);
        btnSelect.Object.Get<BoxCollider>()!.Enabled = !isOpen;
    }

    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape || !decksHasShow) return false;
        if (!decksUnableHide) ShowDecks(false);
        return true;
    }

    protected override void Step()
    {
        if (decksHasShow && !decksUnableHide && Stage.Pointers.BeganNow && toggledIn != Clock.Frame) ShowDecks(false);
    }
}
