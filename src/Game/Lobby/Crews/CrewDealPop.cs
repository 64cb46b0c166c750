/*
 * Hires or dismisses one copy of a single kind of crew. Show stores the key first, since the
 * price, the count and both requests depend on it. Buy and Sell check or warn, ask for
 * confirmation and then send a request; nothing the player owns changes until a successful reply
 * arrives. The reply handlers update the owner first and touch the pop-up only if it is still
 * alive, then refresh the count, call the opener back and play an animation.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>One of the crew: crystals hire another like it, or come back when one leaves.</summary>
public sealed class CrewDealPop : BasePop
{
    const int CREW_LIMIT = Rules.CrewCopies;

    public Label labelTitle = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnBuy = null!, btnSell = null!;
    public Transform labelName = null!, spriteIcon = null!, labelObtained = null!, gridValue = null!;
    public Sprite ground = null!;
    public SceneObject animationBuy = null!, animationSell = null!;
    public string crewKey = "";
    Action? callback;

    /// <summary>
    /// Looked up on each read through crewKey, so crewKey must name an entry in CrewDB before this
    /// is used; the initial empty string is replaced in Show.
    /// </summary>
    CrewPrice Price => ShipOutsideDB.shipOutside!.crewPriceInfo[CrewDB.crewDic[crewKey].level];

    public void Show(MasterControl mc, string key, Action? changed)
    {
        SetMasterControl(mc, OverTab);
        (crewKey, callback) = (key, changed);
        labelTitle.SetText("Management Crew");
        SetArchivesIcon(spriteIcon, key);
        SetArchivesName(labelName, key);
        SetArchivesGridValue(gridValue, key);
        ground.Color = Color.Lerp(CREW_COLOR[CrewDB.crewDic[key].color], Color.Palette["night"], 0.4f);
        // Both animations start hidden; PlayBuy and PlaySell restart theirs and hide it again
        // after a fixed time.
        animationBuy.Active = animationSell.Active = false;
        ShowPrice(btnBuy, "Recruitment", "Recruitment needs", Price.create);
        ShowPrice(btnSell, "Redundancy", "Redundancy obtained", Price.destroy);
        RefreshOwned();
        BtnBindChangeEvent(btnBuy, Buy);
        BtnBindChangeEvent(btnSell, Sell);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    static void ShowPrice(EventTrigger button, string deed, string what, int price)
    {
        button.Child<Label>("LabelBN").SetText(deed);
        button.Child<Label>("TablePrice/LabelDesc").SetText(what);
        button.Child<Label>("TablePrice/LabelPrice").Text = AutoAddComma(price);
        button.Child<Table>("TablePrice").Reposition();
    }

    void RefreshOwned()
    {
        SetArchivesObtained(labelObtained, Owner.GetCrewQuality(crewKey));
        ShowButton(btnSell, Owner.GetCrewDic().ContainsKey(crewKey) ? "key_n" : "key_d");
    }

    void Buy()
    {
        // Dust is checked first, so a player who is both short of it and at the limit sees the
        // first warning. Owning exactly CREW_LIMIT copies already blocks a purchase.
        if (Owner.dust < Price.create) ShowLabelWarn("Not enough archives!");
        else if (Owner.GetCrewQuality(crewKey) >= CREW_LIMIT) ShowLabelWarn("Reach limit");
        else AskToConfirm("Recruitment", "Are you sure about recruitment?", () => RerodeviIO.CreateCrewMsg(Bought, Owner.id, crewKey), isLoss: false);
    }

    void Bought(CrewDealRes reply)
    {
        if (!reply.success) return;
        // The hire counts even if the pop-up has been closed meanwhile, so the owner is updated
        // before the IsAlive test.
        Owner.UpdateCrewDealInfo(reply);
        if (!this.IsAlive()) return;
        RefreshOwned();
        callback?.Invoke();
        Restart(PlayBuy(), nameof(PlayBuy));
    }

    IEnumerator<Wait> PlayBuy()
    {
        animationBuy.Restart();
        AudioTools.Instance.PlayOE("Recruitment");
        yield return Wait.Seconds(1.5f);
        animationBuy.Active = false;
    }

    /// <summary>Decks in which everybody of this kind stands: one of them must leave the deck too.</summary>
    List<int> GetCrewHasAllotDecks() =>
        [.. Enumerable.Range(0, Owner.crew.decks.Count).Where(deck =>
        {
            // With 2 copies owned, a deck holding both is listed, because one must leave it; a
            // deck holding 1 is not, as the remaining copy can fill that place. The test for more
            // than zero keeps out decks without this crew when the owned count is 0 as well.
            var standing = Owner.crew.decks[deck].crews.Count(key => key == crewKey);
            return standing > 0 && standing == Owner.GetCrewQuality(crewKey);
        })];

    void Sell()
    {
        var decks = GetCrewHasAllotDecks();
        var question = "Are you sure about redundancy?";
        if (decks.Count > 0)
        {
            var words = TextTool.Instance;
            var names = string.Join(", ", decks.Select(GetViewDeckName));
            // The translated question goes into {0} and the deck names into {1}, so the player
            // sees which decks will lose somebody before agreeing.
            question = words.Text("{0}The crew has been assigned to: \n{1}", words.LanguageForUI(question), names);
        }
        AskToConfirm("Redundancy", question, () =>
        {
            // The own decks change with the answer alone.
            List<Deck> left = [.. Owner.crew.decks.Select(static deck => new Deck { name = deck.name, crews = [.. deck.crews] })];
            // The crews lists were copied along with the decks, so this write does not reach the
            // owner's. One place per listed deck is emptied: for key "a", the crews a, b, a become
            // "", b, a. Every listed deck holds the key, so IndexOf finds it.
            foreach (var deck in decks) left[deck].crews[left[deck].crews.IndexOf(crewKey)] = "";
            RerodeviIO.DestroyCrewMsg(reply => Sold(reply, decks.Count > 0), Owner.id, new() { [crewKey] = 1 }, left);
        });
    }

    void Sold(CrewDealRes reply, bool decksChanged)
    {
        if (!reply.success) return;
        Owner.UpdateCrewDealInfo(reply);
        // Saved after the owner has taken in the reply and before the IsAlive test, so the decks
        // are written even if the pop-up is gone. When no deck had to give up a place, the save is
        // skipped.
        if (decksChanged) TessarnFileMgr.Instance.SaveCrewDecks(Owner.crew.decks);
        if (!this.IsAlive()) return;
        masterControl.topInfo?.RefreshDebirs([spriteIcon.Position], Wait.Seconds(0.9f));
        RefreshOwned();
        callback?.Invoke();
        Restart(PlaySell(), nameof(PlaySell));
    }

    IEnumerator<Wait> PlaySell()
    {
        animationSell.Restart();
        AudioTools.Instance.PlayOE("Redundancy");
        yield return Wait.Seconds(1.2f);
        animationSell.Active = false;
    }

    /// <summary>It may go with the whole lobby.</summary>
    protected override void Destroyed() { if (masterControl.IsAlive()) callback?.Invoke(); }
}
