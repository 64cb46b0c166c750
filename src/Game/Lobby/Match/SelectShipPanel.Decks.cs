using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Lobby.Match;

/// <summary>The crew that sails with the ship: a list of decks, each of which shows its bonuses while its key is held.</summary>
partial class SelectShipPanel
{
    public DeckList itemDecks = null!;
    public Transform gridValue = null!;
    public SceneObject itemDeckProperty = null!;

    void SetDecks()
    {
        itemDeckProperty.Active = false;
        itemDecks.Show(Self.crew_datas.Count, deck => Ask(GetConfirmState(), Wanted.Ship, deck), ShowDeckProperty);
        for (var deck = 0; deck < itemDecks.gridDeck.ChildCount; deck++)
            itemDecks.KeyOf(deck).onRelease.Add(() => itemDeckProperty.Active = itemDecks.decksUnableHide = false);
        RefreshGridDeck();
    }

    public void RefreshGridDeck()
    {
        var isOpen = selectShipIndex >= 0 && selectDeckIndex >= 0 && Owner.CheckCrewOpen(Self.user_data.trophy);
        itemDecks.Object.Active = isOpen;
        labelAdd.Object.Active = isOpen && GetSelectDeckPropertyValue() > 0;
        if (!isOpen) return;
        itemDecks.Refresh(selectDeckIndex);
    }

    static int[] Bonuses(PB_TN_SC_CrewData crew) =>
        [
            crew.gun_reload, crew.subgun_reload, crew.torpedo_reload, crew.plane_reload,
            crew.gun_defense, crew.subgun_defense, crew.torpedo_defense, crew.plane_defense,
            crew.repair, crew.speed,
        ];

    public int GetSelectDeckPropertyValue() =>
        selectDeckIndex >= 0 && selectDeckIndex < Self.crew_datas.Count ? Bonuses(Self.crew_datas[selectDeckIndex]).Sum() * 2 : 0;

    void ShowDeckProperty(int deck)
    {
        itemDeckProperty.Active = itemDecks.decksUnableHide = true;
        var bonuses = Bonuses(Self.crew_datas[deck]);
        for (var i = 0; i < bonuses.Length && i < gridValue.ChildCount; i++)
        {
            var row = gridValue.GetChild(i);
            row.Child<Label>("LabelName").SetText(FontDB.CREW_PROPERTY[i]);
            BasePop.ShowBonus(row.Child<Label>("LabelValue"), i, bonuses[i] * 2);
        }
    }
}
