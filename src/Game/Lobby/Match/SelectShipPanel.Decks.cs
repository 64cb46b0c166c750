using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Lobby.Match;

/// <summary>The crew that sails with the ship: a list of decks, each of which shows its bonuses while its key is held.</summary>
partial class SelectShipPanel
{
    public Transform itemDecks = null!;
    public EventTrigger btnSelect = null!;
    public Transform gridDeck = null!, gridValue = null!;
    public SceneObject itemDeckProperty = null!;
    public bool decksHasShow, decksUnableHide;
    long toggledIn;

    SceneObject DeckList => itemDecks.Child<SceneObject>("ItemSelect");

    void SetDecks()
    {
        ShowDecks(false);
        itemDeckProperty.Active = false;
        BtnBindEvent(btnSelect, () => ShowDecks(true), "ClickBtn");
        for (var i = 0; i < gridDeck.ChildCount; i++)
        {
            var (deck, row) = (i, gridDeck.GetChild(i));
            row.Object.Active = deck < Self.crew_datas.Count;
            EventTrigger.Get(row.Object).onPress.Add(() =>
            {
                AudioTools.Instance.PlayOE("ClickBtn");
                PostShipData(GetConfirmState(), selectShipIndex, deck);
            });
            var details = row.Child<EventTrigger>("BtnEdit");
            details.onPress.Add(() =>
            {
                AudioTools.Instance.PlayOE("ClickBtn");
                ShowDeckProperty(deck);
            });
            details.onRelease.Add(() => itemDeckProperty.Active = decksUnableHide = false);
        }
        gridDeck.Object.Get<Layout>()?.Reposition();
        RefreshGridDeck();
    }

    void ShowDecks(bool isOpen)
    {
        DeckList.Active = decksHasShow = isOpen;
        toggledIn = Clock.Frame;
        btnSelect.Object.Get<BoxCollider>()!.Enabled = !isOpen;
    }

    /// <summary>A press anywhere closes the list; one on a row has chosen by then.</summary>
    void CloseDecksOnPress()
    {
        if (decksHasShow && !decksUnableHide && Stage.Pointers.BeganNow && toggledIn != Clock.Frame) ShowDecks(false);
    }

    public void RefreshGridDeck()
    {
        var isOpen = selectShipIndex >= 0 && selectDeckIndex >= 0 && Owner.CheckCrewOpen(Self.user_data.trophy);
        itemDecks.Object.Active = isOpen;
        labelAdd.Object.Active = isOpen;
        if (!isOpen) return;
        btnSelect.Transform.Child<Label>("LabelBN").Text = GetViewDeckName(selectDeckIndex);
        for (var i = 0; i < Self.crew_datas.Count && i < gridDeck.ChildCount; i++)
        {
            var row = gridDeck.GetChild(i);
            row.Object.Get<Sprite>()!.SpriteName = i == selectDeckIndex ? "sailor_page_1" : "sailor_page_0";
            row.Child<Label>("LabelName").Text = GetViewDeckName(i);
        }
    }

    static int[] Bonuses(PB_TN_SC_CrewData crew) =>
        [crew.gun_reload, crew.subgun_reload, crew.torpedo_reload, crew.plane_reload, crew.gun_defense, crew.subgun_defense, crew.torpedo_defense, crew.plane_defense, crew.repair, crew.speed];

    public int GetSelectDeckPropertyValue() => selectDeckIndex >= 0 && selectDeckIndex < Self.crew_datas.Count ? Bonuses(Self.crew_datas[selectDeckIndex]).Sum() * 2 : 0;

    void ShowDeckProperty(int deck)
    {
        itemDeckProperty.Active = decksUnableHide = true;
        var bonuses = Bonuses(Self.crew_datas[deck]);
        for (var i = 0; i < bonuses.Length && i < gridValue.ChildCount; i++)
        {
            var row = gridValue.GetChild(i);
            row.Child<Label>("LabelName").SetText(FontDB.CREW_PROPERTY[i]);
            var value = row.Child<Label>("LabelValue");
            (value.Text, value.Color) = ("+" + Digits(bonuses[i] * 2), BasePop.CREW_COLOR[i / 4]);
        }
    }
}
