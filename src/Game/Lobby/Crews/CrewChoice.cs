/*
 * Shows crew as cards from which one can be picked for a place. CrewChoice makes a card per key in
 * Show and keeps them by key, so that Refresh can later change counts and visibility without
 * creating objects. CrewCard.Add builds a card from a prefab and names its object after the crew
 * key, which is how a card knows whom it stands for. Picking is left to the choose callback;
 * Select just moves the marker.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>The crew that a place can be given to.</summary>
public sealed class CrewChoice : BasePanel
{
    public Grid gridSelect = null!;
    public Transform spriteSelect = null!;
    public Label labelWarn = null!;
    Dictionary<string, CrewCard> cards = [];

    /// <summary>
    /// Read from the warning label, so it means something only after Show or Refresh has set that
    /// label.
    /// </summary>
    public bool IsEmpty => labelWarn.Object.Active;

    public void Show(List<(string Key, int Count)> crew, Action<CrewCard> choose)
    {
        labelWarn.SetText("No crew to allocate");
        cards = crew.ToDictionary(static one => one.Key, one =>
        {
            var card = CrewCard.Add(gridSelect.Transform, one.Key);
            BtnBindScrollItemEvent(EventTrigger.Get(card.Object), Color.White, () => choose(card));
            return card;
        });
        Refresh(crew);
    }

    /// <summary>Whoever is not there any more goes from the list.</summary>
    public void Refresh(List<(string Key, int Count)> crew)
    {
        foreach (var (key, card) in cards)
        {
            // Find returns the default tuple when the key is missing, so its Count is 0 and the
            // card is hidden. A key that was not passed to Show gets no card here.
            var count = crew.Find(one => one.Key == key).Count;
            card.Object.Active = count > 0;
            card.ShowCount(count);
        }
        labelWarn.Object.Active = crew.Count == 0;
        gridSelect.Reposition();
    }

    public void Select(CrewCard card)
    {
        // One marker is moved between the cards, so at most one looks selected. The position is
        // reset after the change of parent, to put the marker at the new card's origin.
        spriteSelect.SetParent(card.Transform);
        spriteSelect.LocalPosition = default;
        spriteSelect.Object.Active = true;
    }
}

/// <summary>One of the crew in a list: who it is, how many there are, and what they add.</summary>
public sealed class CrewCard : Component
{
    public Transform spriteIcon = null!, labelName = null!, labelObtained = null!, gridValue = null!;
    public Sprite edge = null!;
    public SceneObject spriteNotObtained = null!;

    /// <summary>
    /// The object's name is the identity used for lookups in CrewDB, so renaming the object would
    /// break the card.
    /// </summary>
    public string Key => Object.Name;

    /// <summary>Its object is called like the card.</summary>
    public static CrewCard Add(Transform list, string key, string template = "ItemSingleArchives")
    {
        var it = ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + template, list)!;
        it.Name = key;
        var card = it.Get<CrewCard>()!;
        card.edge.Color = BasePop.CREW_COLOR[CrewDB.crewDic[key].color];
        BasePop.SetArchivesIcon(card.spriteIcon, key);
        BasePop.SetArchivesName(card.labelName, key);
        BasePop.SetArchivesGridValue(card.gridValue, key);
        card.ShowOwned(true);
        return card;
    }

    public void ShowCount(int count) => BasePop.SetArchivesObtained(labelObtained, count);

    public void ShowOwned(bool isOwned)
    {
        Object.Get<Sprite>()!.SpriteName = isOwned ? "sailor_big_bg" : "sailor_info_bg";
        spriteNotObtained.Active = !isOwned;
    }
}
