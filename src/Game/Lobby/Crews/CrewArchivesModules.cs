/*
 * Builds the catalogue of crew cards and narrows it by a level filter and a type filter. Show
 * creates the cards before it applies the filters, because filtering walks the card list and sets
 * which cards are active. The cards stay for the life of the page: a filter toggles them, and
 * RefreshGridArchives rewrites ownership and counts. That same refresh is handed to the deal and
 * batch pop-ups as their callback, so a hire or dismissal there shows up here without rebuilding
 * the grid.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Everybody who can be in a crew, hired or not, by level and by colour.</summary>
public sealed class CrewArchivesModules : BasePop
{
    /// <summary>
    /// Zero means no restriction, and it is also the index of the first button in each filter row,
    /// so button 3 of GridLevel filters for view level 3.
    /// </summary>
    const int WHOLE_LEVEL = 0, WHOLE_TYPE = 0;
    /// <summary>Three cards take the width of the page.</summary>
    const float CardScale = 1.2f;

    public Grid gridArchives = null!;
    public Transform tableFilter = null!;
    public ScrollView scrollArchives = null!;
    public EventTrigger btnBatchSale = null!;
    public int selectLevel, selectType;
    readonly List<CrewCard> cards = [];

    public override void Show(MasterControl mc)
    {
        InitTableFilter();
        InitGridArchives();
        RefreshGridArchives();
        BtnBindChangeEvent(btnBatchSale, () => Open("PopCrewBatch")?.Show(mc, RefreshGridArchives));
        SelectLevel(WHOLE_LEVEL);
        SelectType(WHOLE_TYPE);
    }

    void InitTableFilter()
    {
        tableFilter.Child<Label>("LabelLevelFilter").SetText("Level filtering");
        tableFilter.Child<Label>("LabelTypeFilter").SetText("Kind filtering");
        var levels = tableFilter.Child<Transform>("GridLevel");
        for (var i = 0; i < levels.ChildCount; i++) levels.GetChild(i).Child<Label>("LabelLevel").Text = i == WHOLE_LEVEL ? "*" : Digits(i);
        Bind(levels, SelectLevel);
        Bind(tableFilter.Child<Transform>("GridType"), SelectType);

        static void Bind(Transform buttons, Action<int> select)
        {
            for (var i = 0; i < buttons.ChildCount; i++)
            {
                // Each handler needs its own copy: a handler that captured i would see its final
                // value, ChildCount, whichever button was pressed.
                var filter = i;
                OnPress(EventTrigger.Get(buttons.GetChild(i).Object), () => select(filter));
            }
        }
    }

    void SelectLevel(int filter)
    {
        selectLevel = filter;
        SetSelectFilter("GridLevel", filter);
    }

    void SelectType(int filter)
    {
        selectType = filter;
        SetSelectFilter("GridType", filter);
    }

    void SetSelectFilter(string buttons, int filter)
    {
        var grid = tableFilter.Child<Transform>(buttons);
        for (var i = 0; i < grid.ChildCount; i++)
        {
            var button = grid.GetChild(i).Object;
            button.Get<Sprite>()!.SpriteName = i == filter ? "sailor_filter_1" : "sailor_filter_0";
            // The chosen button loses its collider, so it can't be pressed again until another
            // choice in the same row turns it back on.
            button.Get<BoxCollider>()!.Enabled = i != filter;
        }
        foreach (var card in cards)
        {
            var archives = CrewDB.crewDic[card.Key];
            // Both filters are tested whichever one has just changed. With level 3 and type 0, a
            // card shows when its view level is 3, whatever its type.
            var isOfLevel = selectLevel == WHOLE_LEVEL || archives.GetViewLevel() == selectLevel;
            var isOfType = selectType == WHOLE_TYPE || archives.GetViewType() == selectType;
            card.Object.Active = isOfLevel && isOfType;
        }
        // The layout runs after the cards are toggled, and the scroll goes back to 0 because its
        // old position belonged to another set of visible cards.
        gridArchives.Reposition();
        scrollArchives.Value = 0;
    }

    void InitGridArchives()
    {
        foreach (var (key, archives) in CrewDB.crewDic)
        {
            if (!Owner.clientConfig.crewSeries.Contains(archives.series)) continue;
            var card = CrewCard.Add(gridArchives.Transform, key);
            card.Transform.LocalScale = new(CardScale);
            cards.Add(card);
            BtnBindScrollItemEvent(EventTrigger.Get(card.Object), new Color(0.5f, 0.5f, 0.5f), () => ShowDeal(key));
        }
    }

    void ShowDeal(string key) => Open<CrewDealPop>("PopCrewDeal")?.Show(masterControl, key, RefreshGridArchives);

    public void RefreshGridArchives()
    {
        foreach (var card in cards)
        {
            card.ShowOwned(Owner.GetCrewDic().ContainsKey(card.Key));
            card.ShowCount(Owner.GetCrewQuality(card.Key));
        }
    }
}
