using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Popups;

/// <summary>Picks a region by its flag, or a language by its own name.</summary>
public sealed class SelectRegionPop : BasePop
{
    public const string SELECT_PIC = "set_select_language_s", Any = "UN";
    const string Regions = "Region", Languages = "Language";
    /// <summary>The list's height in rows, and the pitch of those.</summary>
    const int Lines = 8, Pitch = 88;

    public EventTrigger btnHide = null!, btnClose = null!;
    public Label labelTitle = null!;
    public Grid gridSR = null!;
    public Sprite spriteBg = null!;
    public Transform frame = null!, shards = null!;
    public ScrollView listRegions = null!;

    /// <param name="ac">Told the key and the name of the choice, if there is one.</param>
    /// <param name="type">"Region" or "Language".</param>
    /// <param name="select">The key that holds now.</param>
    /// <param name="hasAny">To search in: nobody is at home in any region.</param>
    public void Show(Action<string, string> ac, string type, string select, bool hasAny = false)
    {
        InitUI(ac, type, select, hasAny);
        BindWaysOut(btnClose, btnHide);
        PopAnimation();
    }

    void InitUI(Action<string, string> ac, string type, string select, bool hasAny)
    {
        labelTitle.SetText("Select " + type);
        var (tables, chosen) = (ShipOutsideDB.shipOutside!, 0);
        if (type == Regions)
            foreach (var (key, region) in tables.region.Where(region => hasAny || region.Key != Any))
                Add("ItemRegion", key, region.name).Child<Sprite>("SpriteRegion").SpriteName = key;
        if (type == Languages)
            foreach (var (key, name) in tables.language) Add("ItemLanguage", key, name);
        gridSR.Reposition();
        ShrinkTo((gridSR.Transform.ChildCount + gridSR.MaxPerLine - 1) / gridSR.MaxPerLine);
        listRegions.Position = Math.Clamp((chosen / gridSR.MaxPerLine - Lines / 2) * Pitch, 0, listRegions.Range);

        EventTrigger Add(string template, string key, string name)
        {
            var row = ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + template, gridSR.Transform)!;
            var button = row.Transform.Child<EventTrigger>("BtnSR");
            var caption = button.Child<Label>("LabelBN");
            if (type == Regions) caption.SetText(name);
            else caption.Text = name;
            if (key == select) (button.Object.Get<Sprite>()!.SpriteName, chosen) = (SELECT_PIC, gridSR.Transform.ChildCount - 1);
            // The current language is no choice; a region may be confirmed.
            BtnBindChangeEvent(button, () => { if (type == Regions || key != select) Choose(key, name); });
            return button;
        }

        void Choose(string key, string name)
        {
            ac(key, name);
            Object.Destroy();
        }
    }

    /// <summary>A short list has a low plate.</summary>
    void ShrinkTo(int lines)
    {
        var less = new Vector3(0, Math.Max(0, Lines - lines) * Pitch, 0);
        spriteBg.Height -= (int)less.Y;
        frame.LocalPosition -= less / 2;
        shards.LocalPosition -= less / 2;
    }
}
