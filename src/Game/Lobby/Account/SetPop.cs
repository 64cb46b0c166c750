/*
 * Fills and wires the settings popup. Show is the way in: InitUI writes captions and decides which
 * buttons are visible, BtnsBindEvent ties the buttons to their actions, and ShowSelectMenu then
 * opens the first of four pages. Later presses on the menu buttons go through ShowSelectMenu
 * again, which shows one page and hides the others. The chosen controls, and whether their page
 * was visited from the menu, are kept through TessarnFileMgr, so the view reads them back instead
 * of holding them in fields.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

/// <summary>The settings: sound, battles, language and name, the controls, how near the servers are, and who made all this.</summary>
public sealed partial class SetPop : BasePop
{
    /// <summary>
    /// Positions in the array that ShowSelectMenu builds, so the numbers and the order of that
    /// array must change together.
    /// </summary>
    public const int MENU_BASE = 0, MENU_RUDDER = 1, MENU_SERVER = 2, MENU_ABOUT = 3;
    public const string RUDDER_NORMAL = "set_bg_n", RUDDER_SELECT = "set_bg_p";
    /// <summary>
    /// The f suffix matters: whole numbers would divide to 0, while 167 / 255f gives about 0.65.
    /// </summary>
    public static readonly Color NOT_SELECT_COLOR = new(167 / 255f, 162 / 255f, 165 / 255f), SELECT_COLOR = Color.White;

    public EventTrigger btnDisable = null!, btnClose = null!, btnProfiler = null!, menuBaseSet = null!, menuRudder = null!,
        menuAbout = null!, menuServer = null!, btnLanguage = null!, btnCN = null!, btnCredits = null!, btnPrivacy = null!,
        btnService = null!, btnRN = null!, btnChat = null!, btnFB = null!, btnContact = null!, btnDelete = null!, btnLink = null!,
        btnBR = null!, btnRR = null!;
    public TwoWaySwitch btnMusic = null!, btnSFX = null!, btnServer = null!, btnFrame = null!;
    public Transform itemBaseSet = null!, itemRudder = null!, itemAbout = null!, itemServer = null!;
    public Label labelBindDesc = null!, labelContact = null!, labelCmp = null!, labelDelete = null!, labelLink = null!, labelName = null!,
        labelPlayer = null!;
    public Sprite spriteRegion = null!;
    public Picture textureLogo = null!;
    public Grid gridPages = null!;
    public SceneObject keySpeak = null!;
    /// <summary>
    /// Double clicks on btnProfiler so far. ShowDebug tests it for odd or even.
    /// </summary>
    public int debugCount;
    public Action? callback;

    static TessarnFileMgr Files => TessarnFileMgr.Instance;
    static TextTool Texts => TextTool.Instance;
    static bool IsReview => GameConfig.GAME_CONFIG_MODE == GameConfigMode.REVIEW;

    public override void Show(MasterControl mc, Action? closed)
    {
        SetMasterControl(mc, OverTab);
        callback = closed;
        InitUI();
        BtnsBindEvent();
        ShowSelectMenu(MENU_BASE);
        RefreshMenuRudderMark();
        Run(CheckAccountBindRefesh());
        PopAnimation();
    }

    /// <summary>
    /// The callback waits for the popup's destruction, whichever way out led there, and may be
    /// null.
    /// </summary>
    protected override void Destroyed() => callback?.Invoke();

    void InitUI()
    {
        labelName.SetText("Settings");
        foreach (var (button, caption) in new[]
        {
            (menuBaseSet, "System"), (menuRudder, "Controls"), (menuServer, "MENU_NET"), (menuAbout, "MENU_ABOUT"),
            (btnCN, "Change Name"), (btnCredits, "Credits"),
            (btnPrivacy, "Privacy"), (btnService, "Terms of Service"), (btnBR, "Buttons"), (btnRR, "Steering Wheel"), (btnRN, "REFRESH"),
        }) button.Child<Label>("LabelBN").SetText(caption);
        btnLanguage.Child<Label>("LabelDesc").SetText("Language");
        var languages = ShipOutsideDB.shipOutside!.language;
        // A language without an entry in the table is shown by its own code, so the label is not
        // left blank.
        btnLanguage.Child<Label>("LabelBN").Text = languages.GetValueOrDefault(Texts.currentLanguage, Texts.currentLanguage);
        // Only the caption is hidden from an untrained player here. BtnsBindEvent tests the same
        // condition before it binds the press, so both must stay alike.
        btnCN.Child<SceneObject>("LabelBN").Active = Owner.IsTrained;
        btnLanguage.Object.Active = btnCredits.Object.Active = !IsReview;

        var (contact, hasPages) = (LaunchSettings.Current.contact, LaunchSettings.Current.pages.Length > 0);
        labelContact.Text = $"[969696]{Texts.LanguageForUI("Email")}: [-][u]{contact}[/u]";
        btnContact.Object.Active = GameConfig.SHOW_EMAIL && contact.Length > 0;
        // Both buttons depend on the address prefix that OpenPage puts before the page name.
        btnPrivacy.Object.Active = btnService.Object.Active = hasPages;
        // Comes after the buttons were switched on or off, so that the grid is laid out with their
        // final visibility.
        gridPages.Reposition();
        keySpeak.Active = Owner.clientConfig is { voiceChat: true };
        labelCmp.SetText(FontDB.SET_CMP);
        labelDelete.Text = $"[u]{Texts.LanguageForUI("DELETE_ACCOUNT")}[/u]";
        labelLink.Text = $"[u]{Texts.LanguageForUI("DLG_LINK_TITLE")}[/u]";
        btnLink.Object.Active = Owner.clientConfig is { enableAccountTransfer: true };
        // A picture that cannot be found gives null, which becomes an empty path.
        textureLogo.Path = ResourceLoader.loadTexture(Texts.IsChinese() ? "TextureBg/gamelogo_ch" : "TextureBg/gamelogo_en") ?? "";
    }

    void BtnsBindEvent()
    {
        btnProfiler.onDoubleClick.Add(ShowDebug);
        BindWaysOut(btnClose, btnDisable);
        OnPress(menuBaseSet, () => ShowSelectMenu(MENU_BASE));
        OnPress(menuRudder, ShowRudder);
        OnPress(menuServer, () => ShowSelectMenu(MENU_SERVER));
        OnPress(menuAbout, () => ShowSelectMenu(MENU_ABOUT));
        OnPress(btnBR, () => ChooseRudder(0));
        OnPress(btnRR, () => ChooseRudder(1));
        BindSwitches();
        BtnBindChangeEvent(btnLanguage, () =>
            Open<SelectRegionPop>("PopSelectRegion")?.Show(AskChangeLanguage, "Language", Texts.currentLanguage));
        if (Owner.IsTrained) BtnBindChangeEvent(btnCN, () => Open("PopChangeName")?.Show(masterControl, null));
        BtnBindChangeEvent(btnCredits, () => Open<CreditsPop>("PopCredits")?.Show());
        BtnBindChangeEvent(btnPrivacy, static () => OpenPage(FontDB.GetPrivacyURL(), "privacy-policy"));
        BtnBindChangeEvent(btnService, static () => OpenPage(FontDB.GetAgreementURL(), "terms-of-service"));
        BtnBindChangeEvent(btnRN, Refresh);
        // Puts the address on the clipboard and opens nothing. It is read at the press, not when
        // the popup was built.
        btnContact.onPress.Add(() => Stage.Platform.Clipboard = LaunchSettings.Current.contact);
        OnPress(btnDelete, AskToDelete);
        OnPress(btnLink, () => Open("PopLinkCode")?.Show(masterControl, null));
        BtnBindChangeEvent(btnChat, static () => SignInOrOut(WeChat));
        BtnBindChangeEvent(btnFB, static () => SignInOrOut(Facebook));
    }

    /// <summary>
    /// DeleteAccount is handed over as a delegate and not called here: it is up to the confirmation
    /// popup to run it.
    /// </summary>
    void AskToDelete() =>
        Open<SetDelConfirmPop>("PopSetDelConfirm")?.Show(masterControl, "DELETE_ACCOUNT", "DELETE_ACCOUNT_DESC", RerodeviIO.DeleteAccount);

    /// <summary>
    /// The page name is appended to the prefix as it is, so the prefix has to bring its own closing
    /// separator. Chinese uses the first address whole, without the prefix.
    /// </summary>
    static void OpenPage(string chinese, string other) =>
        Stage.Current.Platform.OpenAddress(Texts.IsChinese() ? chinese : LaunchSettings.Current.pages + other);

    /// <summary>
    /// Each double click flips the profiler, but only every second one opens the debug dialog: the
    /// count is read before it grows, so 0 does nothing more, 1 opens it, 2 does nothing more, 3
    /// opens it.
    /// </summary>
    void ShowDebug()
    {
        GameConfig.SHOWPROFILER = !GameConfig.SHOWPROFILER;
        if (debugCount++ % 2 == 1) TipTools.ShowDebugToolsDailog();
    }

    /// <summary>
    /// Exactly one page is active for an index from 0 to 3. Any other index would leave all four
    /// hidden and their buttons unselected.
    /// </summary>
    public void ShowSelectMenu(int index)
    {
        var pages = new[] { (menuBaseSet, itemBaseSet), (menuRudder, itemRudder), (menuServer, itemServer), (menuAbout, itemAbout) };
        for (var i = 0; i < pages.Length; i++)
        {
            var (menu, page) = pages[i];
            menu.Object.Get<Sprite>()!.SpriteName = i == index ? "email_menu_p" : "email_menu_n";
            menu.Child<Sprite>("SpriteIcon").Color = menu.Child<Label>("LabelBN").Color = Color.Palette[i == index ? "foam" : "ice"];
            page.Object.Active = i == index;
        }
        // The choice is read from the saved settings at each opening, so the highlighted button
        // matches what ChooseRudder stored last.
        if (index == MENU_RUDDER) ShowSelectRudder(Files.LoadRudder());
        if (index == MENU_SERVER) ShowServers();
    }

    /// <summary>
    /// The mark on the menu button goes once the player has opened this page by pressing it. The
    /// flag has to be saved before the mark is refreshed, because RefreshMenuRudderMark reads it
    /// back. Calling ShowSelectMenu(MENU_RUDDER) directly opens the page but leaves the mark.
    /// </summary>
    void ShowRudder()
    {
        ShowSelectMenu(MENU_RUDDER);
        if (!Files.LoadHasGuideRudder()) Files.SaveHasGuideRudder(true);
        RefreshMenuRudderMark();
    }

    public void RefreshMenuRudderMark() => menuRudder.Child<SceneObject>("SpriteMark").Active = Owner.controlTips && !Files.LoadHasGuideRudder();

    /// <summary>
    /// Shows the choice and stores it. ShowSelectRudder alone only paints, which is why opening the
    /// page can use it without writing anything.
    /// </summary>
    void ChooseRudder(int index)
    {
        ShowSelectRudder(index);
        Files.SaveRudder(index);
    }

    /// <summary>
    /// 0 highlights btnBR and 1 highlights btnRR. With any other number both are drawn as not
    /// chosen, their pictures at 0.45 opacity.
    /// </summary>
    public void ShowSelectRudder(int index)
    {
        foreach (var (button, isChosen) in new[] { (btnBR, index == 0), (btnRR, index == 1) })
        {
            button.Object.Get<Sprite>()!.SpriteName = isChosen ? RUDDER_SELECT : RUDDER_NORMAL;
            button.Child<SceneObject>("SpriteSelect").Active = isChosen;
            button.Child<Picture>("Look").Alpha = isChosen ? 1 : 0.45f;
            button.Child<Label>("LabelBN").Color = Color.Palette[isChosen ? "foam" : "ice"];
        }
    }
}
