using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui.Popups;

/// <summary>
/// The base of the lobby's popups. A popup takes one of the lobby root's slots, springs in, and closes by destroying itself.
/// Pages of a tab derive from it too: they take no slot, and stay until the tab opens another.
/// </summary>
public abstract class BasePop : BasePanel, IKeyTarget
{
    /// <summary>The lobby root's slots: for popups over a tab, for those over such a popup, and for the currency shortfall over both.</summary>
    protected const int OverTab = 1, OverPopup = 2, OverAll = 3;

    public void SetMasterControl(MasterControl mc, int index)
    {
        masterControl = mc;
        if (index == OverTab) mc.activeOP = Object;
        if (index == OverPopup) mc.activeSP = Object;
        if (index == OverAll) mc.activeTP = Object;
        if (index > 0) Stage.Keyboard.Listen(this);
    }

    /// <summary>Closes the popup as its close button does.</summary>
    protected virtual void Back() => Object.Destroy();

    /// <summary>Escape steps back from the newest popup.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape) return false;
        if (!repeat) Back();
        return true;
    }

    public void PopAnimation()
    {
        var body = Child<Transform>("SpriteBg");
        body.LocalScale = new(0.95f, 0.95f, 1);
        TweenScale.Begin(body.Object, 0.3f, Vector3.One, Easing.BounceIn).Delay = 0.03f;
    }

    /// <summary>The close key, a press beside the popup and Escape step back. Not for pages of a tab: Escape would leave the tab empty.</summary>
    protected void BindWaysOut(EventTrigger close, EventTrigger beside)
    {
        BtnBindChangeEvent(close, Back);
        beside.onPress.Add(Back);
        Stage.Keyboard.Listen(this);
    }

    public void WidgetBindHideSelf(EventTrigger etr, SceneObject self) => etr.onPress.Add(self.Destroy);

    /// <inheritdoc cref="MasterControl.ShowNotEnoughMark"/>
    public void ShowNotEnough(Currency which, int gold, Action? ac) { if (masterControl.IsAlive()) masterControl.ShowNotEnoughMark(which, gold, ac); }

    public static void SetArchivesIcon(Transform spriteIcon, string key)
    {
        var card = CrewDB.crewDic[key];
        if (spriteIcon.Object.Get<Sprite>() is { } sprite) sprite.SpriteName = "crew_" + card.man_id.ToString(CultureInfo.InvariantCulture);
        spriteIcon.Child<Label>("LabelLevel").Text = card.GetViewLevel().ToString(CultureInfo.InvariantCulture);
    }

    public static void SetArchivesObtained(Transform labelObtained, int quality) =>
        labelObtained.Object.Get<Label>()?.SetText("Owned: {0}", Math.Max(0, quality));

    public static void SetArchivesName(Transform labelName, string key)
    {
        var card = CrewDB.crewDic[key];
        labelName.Object.Get<Label>()?.SetText("Crew Level {0}: {1}", card.GetViewLevel(), card.name);
    }

    /// <summary>Colours of a crew's bonuses: against attacks, for defence, for the ship itself.</summary>
    public static readonly Color[] CREW_COLOR = [new(0.5f, 0.5f, 0.5f), Color.White, new(0.10588235f, 0.5176471f, 0.7647059f)];

    /// <summary>A bonus in its group's colour, lit up: the colours themselves are too dark for letters.</summary>
    public static void ShowBonus(Label value, int bonus, int amount) =>
        (value.Text, value.Color) = ("+" + Digits(amount), Color.Lerp(CREW_COLOR[bonus / 4], Color.White, 0.4f));

    /// <summary>A row for each bonus that the card gives, the largest first.</summary>
    public static void SetArchivesGridValue(Transform gridValue, string key)
    {
        var values = GetCrewPropertyDefaultValues();
        CrewDB.crewDic[key].prop.AddUpProp(values);
        var bonuses = Enumerable.Range(0, values.Count).Where(i => values[i] > 0).OrderByDescending(i => values[i]).ToList();
        for (var row = 0; row < gridValue.ChildCount; row++)
        {
            var line = gridValue.GetChild(row);
            line.Object.Active = row < bonuses.Count;
            if (!line.Object.Active) continue;
            line.Child<Label>("LabelName").SetText(FontDB.CREW_PROPERTY[bonuses[row]]);
            ShowBonus(line.Child<Label>("LabelValue"), bonuses[row], values[bonuses[row]]);
        }
        gridValue.Object.Get<Layout>()?.Reposition();
    }
}
