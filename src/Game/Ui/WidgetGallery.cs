/*
 * Shows widgets at work with made-up data, in two components that don't call each other.
 * WidgetGallery.Start fills its list, binds the sample buttons and plays the curves once; after
 * that the buttons drive it. GalleryRanks fills the EntryList on its own object. Both first tell
 * Show how a row is filled from its entry, then hand the entries to Fill.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui;

/// <summary>The framework to play with: dialogs, popups, notes, the spinner, every curve, and a list of ten thousand rows.</summary>
public sealed class WidgetGallery : BasePanel
{
    public MasterControl lobby = null!;
    public EntryList list = null!;
    public Transform curves = null!, counter = null!;

    protected override void Start()
    {
        TipTools.init();
        list.Show<string>("Kit/GalleryRow", 92, static (row, text) => row.Child<Label>("Label").Text = text);
        list.Fill(Enumerable.Range(1, 10_000).Select(static i => string.Create(CultureInfo.InvariantCulture, $"Signal {i}")));
        Bind("BtnDialog", () => TipTools.Ask("Warning", "Quit the legion? Your rank and your seat in the challenge are lost.", static () => { }));
        Bind("BtnPopup", OpenPopup);
        Bind("BtnToast", () => ShowLabelWarn("The fleet is at sea. Try again when it is back."));
        Bind("BtnTip", static () => TipTools.ShowTip("The legion has a new member.", 2));
        Bind("BtnSpinner", Spin);
        Bind("BtnReward", FlyIn);
        Bind("BtnCurves", PlayCurves);
        PlayCurves();
    }

    void Bind(string name, Action action) => BtnBindChangeEvent(Child<EventTrigger>(name), action);

    /// <summary>
    /// The popup hangs under the lobby, not under this panel, so lobby must be set before the
    /// button is pressed.
    /// </summary>
    public void OpenPopup() =>
        ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopCrewConfirm", lobby.Transform)!.Get<CrewConfirmPop>()!
            .Show(lobby, "Remove all", "Are you sure you want to remove all?", () => TipTools.Tell("Warning", "Nothing was removed."));

    void Spin()
    {
        TipTools.ShowLoading();
        After(2, TipTools.DisLoading);
    }

    void FlyIn() => UIRevRes.ShowGoldRev(12, Child<Transform>("BtnReward").Position, counter.Position, 160, 0.8f, 0.2f);

    void PlayCurves()
    {
        for (var i = 0; i < curves.ChildCount; i++)
        {
            var mark = curves.GetChild(i).Child<Transform>("Mark");
            // A replay begins at -150 again, wherever the last run left the mark; Y and Z stay.
            mark.LocalPosition = mark.LocalPosition with { X = -150 };
            // The child's place picks the curve: child 3 plays the TweenType whose value is 3. The
            // children must therefore stand in the enum's order, and the cast doesn't check that
            // such a value exists.
            NSpringPos.Begin(mark, 1.2f, mark.LocalPosition with { X = 150 }, (NSpringTween.TweenType)i);
        }
    }
}

/// <summary>Fills a long list, of which only the rows in view are there.</summary>
public sealed class GalleryRanks : Component
{
    static readonly (string Name, string Letters, string Edge)[] captains =
        [("Deepwater", "foam", "own"), ("Your own name", "self", "own"), ("Okonkwo", "foam", "enemy"), ("Ines_K", "foam", "enemy"), ("Rourke", "foam", "enemy"), ("Halloran", "foam", "own")];

    protected override void Start()
    {
        var list = Object.Get<EntryList>()!;
        list.Show<int>("Kit/Row", 122, static (row, place) =>
        {
            // Places count from 0 and the six captains repeat: place 7 takes index 1, "Your own
            // name", and reads "Place 8".
            var (label, (name, letters, edge)) = (row.Child<Label>("LabelName"), captains[place % captains.Length]);
            (label.Text, label.Color, row.Child<Sprite>("Edge").Color) = (name, Color.Palette[letters], Color.Palette[edge]);
            row.Child<Label>("LabelDesc").Text = string.Create(CultureInfo.InvariantCulture, $"Place {place + 1}");
        });
        // A sequence of int doesn't convert to one of object by itself, as one of strings does;
        // Cast boxes each number.
        list.Fill(Enumerable.Range(0, 200).Cast<object>());
    }
}
