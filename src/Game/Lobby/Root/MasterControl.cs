using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Mail;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Root;

/// <summary>
/// The lobby's root, one for each visit: the tab on screen, the popups over it, the two bars and the ship behind them all.
/// Every screen opens others through it. What it does by itself once a second stands in the other parts of this class.
/// </summary>
public sealed partial class MasterControl : Component
{
    public const int SHOP_PANEL = 0, LEGION_PANEL = 1, HALL_PANEL = 2, SHIP_PANEL = 3, BATTLE_PANEL = 4;
    static readonly Color flat = new(23 / 255f, 43 / 255f, 57 / 255f);

    public readonly List<string> panelList = ["ContainerShop", "N_ContainerClan", "ContainerHall", "ContainerShip", "ContainerBattle"];

    /// <summary>The middle of the screen: rewards fly from there.</summary>
    public Transform? markCenter;
    public ShowcaseShip? modelShip;
    /// <summary>Keeps touches from a tab that is on its way out.</summary>
    public SceneObject? changeMask;
    public BottomMenu? bottomMenu;
    public TopInfo? topInfo;
    public Camera? masterCamera;
    public GrayUnlock? grayUnlock;
    public CameraRotateAround? around;
    /// <summary>Lies behind the tabs that don't show the ship.</summary>
    public Widget? spriteBg;

    public Player? player;
    /// <summary>The ship in the showcase; −1 for the player's own.</summary>
    public int showCurrentIndex;
    /// <summary>
    /// What was opened last over the tab, over such a popup, and over both. Who looks for a certain popup asks the stage for it:
    /// another may have come since.
    /// </summary>
    public SceneObject? activeOP, activeSP, activeTP;
    /// <summary>The tab on screen, or the notice that it is locked.</summary>
    public BasePanel? activeMP;
    /// <summary>Was asked to go: a second time would start its way out anew.</summary>
    BasePanel? leaving;

    /// <summary>A tab stands, or is still on its way out: the next one waits for it.</summary>
    public bool hasPanel => activeMP.IsAlive();

    protected override void Wake()
    {
        player = GameCore.Instance.pd;
        SetShowCurrentIndex(-1);
        AudioTools.Instance.PlayBgm("HomeBg");
        TextTool.Instance.Refresh();
        RegionServerTestMgr.Instance.StartTest(null);
        // The player has another legion than before, or none.
        GameCore.Instance.SetSwitchMenuUIListenner(SwitchMenu, static _ => News.Hall.hasJoinOrLeaveLegion = true, ShowMatchPop);
        AutoDebug.Instance.SetMasterControl(this);
        if (player == null) return;
        MailSystem.Instance.GetMails();
        if (player.IsTrained)
        {
            UpdateMyLeagueData();
            UpdateLegionLeagueData();
        }
        CheckChallengeListRefresh();
    }

    protected override void Start()
    {
        // The gallery of widgets has a root without bars.
        if (bottomMenu == null || topInfo == null) return;
        if (changeMask != null) changeMask.Active = false;
        if (spriteBg != null) spriteBg.Alpha = 0;
        ShowCurrentShip();
        News.Home.isFirstLoad = true;
        Run(CheckRoomSocketConnect());
        topInfo.Init(this);
        bottomMenu.Init(this);
        Run(ShowPanelCountDown());
    }

    protected override void Destroyed() => AudioTools.Instance.StopBGM();

    // Tabs

    /// <summary>Shows a tab as soon as the one before is gone. Of several wishes the last one counts.</summary>
    public void ShowWhichPanel(int p_index) => Restart(CheckShowNow(p_index), nameof(CheckShowNow));

    IEnumerator<Wait> CheckShowNow(int p_index)
    {
        yield return Wait.Until(() => !hasPanel);
        if (changeMask != null) changeMask.Active = false;
        var isLocked = IsLocked(p_index);
        // The ship tab shows and hides the sea by itself.
        SwitchCamera(!isLocked && p_index == BATTLE_PANEL);
        if (isLocked) AddLockPanel(p_index);
        else
        {
            activeMP = AddMenuPanel(p_index)?.Get<BasePanel>();
            activeMP?.Init(this);
        }
        Restart(FreeSheets(), nameof(FreeSheets));
    }

    /// <summary>Not at once: who goes to and fro would wait for the same sheets each time.</summary>
    static IEnumerator<Wait> FreeSheets()
    {
        yield return Wait.Seconds(60);
        AtlasResource.UnloadUnusedResource();
    }

    public void HideNowPanel()
    {
        if (!activeMP.IsAlive() || leaving == activeMP) return;
        leaving = activeMP;
        if (changeMask != null) changeMask.Active = true;
        activeMP.HideSelf();
    }

    public SceneObject? AddMenuPanel(int p_index) => Create(panelList[p_index]);

    public void AddLockPanel(int m_index)
    {
        var notice = Open<LockPanel>("PanelLock");
        notice?.Show(m_index);
        activeMP = notice;
    }

    /// <summary>How much of a daily task is done.</summary>
    public int GetTaskTotal(string type) => player!.daily.statistic.Count(type) ?? 0;

    /// <summary>The player has not won enough trophies yet.</summary>
    public bool IsLocked(int tab) => player!.statistic.score < ShipOutsideDB.shipOutside!.unlockMenu[tab];

    /// <summary>Another screen has changed the account: the tab draws anew what it shows of it.</summary>
    public void RefreshNowPanelGemOrGold() => activeMP.OrNull()?.RefreshGoldOrGemStatus();

    /// <summary>Flat tabs cover the sea: nobody pays for it there.</summary>
    public void SwitchCamera(bool showScene)
    {
        if (masterCamera == null || around?.targetCam is not { } showcase) return;
        showcase.Enabled = showScene;
        if (spriteBg != null) spriteBg.Alpha = showScene ? 0 : 1;
        (masterCamera.Clear, masterCamera.Background) = (showScene ? ClearMode.Nothing : ClearMode.Color, flat);
    }

    // Ways from screen to screen

    public void ForwardShopItem(int item)
    {
        // A locked tab answers by itself; what was wanted of it is forgotten.
        if (!IsLocked(SHOP_PANEL)) News.Shop.hasOrder = item;
        if (bottomMenu!.CheckIsShop()) activeMP.OrNull()?.ForwardSelectMenu(item);
        else bottomMenu.ForwardMenu(SHOP_PANEL);
    }

    public void ForwardCrewItem(int item)
    {
        if (!IsLocked(SHIP_PANEL)) News.Crews.hasOrder = item;
        if (bottomMenu!.CheckIsShip()) activeMP.OrNull()?.ForwardSelectMenu(ShipMenu.Crews);
        else
        {
            News.Ships.hasMenuOrder = ShipMenu.Crews;
            bottomMenu.ForwardMenu(SHIP_PANEL);
        }
    }

    public void ForwardLegionChallenge()
    {
        if (bottomMenu!.CheckIsLegion()) activeMP.OrNull()?.ForwardSelectMenu((int)ClanPanelType.Challenge);
    }

    /// <summary>Whoever sits in a team stays with the legion.</summary>
    public void SwitchMenu(string? id)
    {
        if (!this.IsAlive()) return;
        if (id != null) DisableMenus();
        else EnableMenus();
    }

    public void DisableMenus()
    {
        topInfo?.DisableTopMenus();
        bottomMenu?.DisableBottomMenus();
    }

    public void EnableMenus()
    {
        topInfo?.EnableTopMenus();
        bottomMenu?.EnableBottomMenus();
    }

    // The ship behind the screens

    public void SetShowCurrentIndex(int sc_index) => showCurrentIndex = sc_index == player?.dock.current ? -1 : sc_index;

    public void ShowCurrentShip()
    {
        if (modelShip == null || player == null || showCurrentIndex == player.dock.current) return;
        if (showCurrentIndex == -1) showCurrentIndex = player.dock.current;
        modelShip.Show(showCurrentIndex, player.region);
        if (around?.targetCam is { } camera) camera.Grey = player.dock.ships[showCurrentIndex].level == 0 ? 1 : 0;
    }

    // Battles and shared popups

    /// <summary>A template of the lobby under the root, or under a screen; null while there is none of that name.</summary>
    public SceneObject? Create(string name, Transform? under = null) =>
        ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + name, under ?? Transform);

    /// <summary>
    /// A screen or a part of one, by the name of its template, under the root or another screen.
    /// Where the template or its script is missing, that is reported as a fault, and nothing opens.
    /// </summary>
    public T? Open<T>(string name, Transform? under = null) where T : class
    {
        if (Create(name, under) is not { } made) return null;
        if (made.Get<T>() is { } screen) return screen;
        made.Report($"{made} has no {typeof(T).Name}");
        made.Destroy();
        return null;
    }

    /// <summary>The way into every battle: who has no room for its chest is asked first.</summary>
    /// <param name="isHost">The player calls others to a battle, or was called: so far both go the same way.</param>
    public void ShowSelctShipPop(Action? ac, bool isHost)
    {
        if (player!.bonus.chests.Exists(static chest => chest.empty)) StartMatch(ac);
        else ShowLimit(player.daily.battleReward > 0, ac);
    }

    public void ShowLimit(bool onlyChest, Action? ac) => Open<LimitPop>("PopLimit")?.Show(this, onlyChest, ac);
    public void StartMatch(Action? ac) => Restart(CheckFrontEventFinish(ac), nameof(CheckFrontEventFinish));

    IEnumerator<Wait> CheckFrontEventFinish(Action? ac)
    {
        yield return Wait.Until(static () => !OpenChestPop.isOpen);
        if (ac != null) ac();
        else
        {
            bottomMenu?.HideGuideOnMatch();
            ShowMatchPop();
        }
    }

    /// <summary>Looks for a battle.</summary>
    public void ShowMatchPop() { if (this.IsAlive()) Open<MatchPop>("PopMatch")?.Show(this); }

    /// <summary>A gift has come: its chest is revealed, then its gold and gems fly to their counters.</summary>
    public void Refresh(GiftCodeRes reply, ChestHaul haul)
    {
        if (reply.packContent is not { } pack) return;
        if (pack.chest is { } chest) OpenChestEffect(haul, Transform, chest.quality, TalkingDataReport.BATTLE_CHEST, chest.arena, 0, false, "");
        var seen = Wait.Until(static () => !OpenChestPop.isOpen);
        topInfo!.RefreshGoldNotPlay(reply.gold - pack.gold);
        topInfo.RefreshGold(null, seen);
        topInfo.RefreshGemNotPlay(reply.gem - pack.gem);
        topInfo.RefreshGem(null, seen);
    }

    /// <summary>A letter to the captain of this id and name.</summary>
    /// <param name="closed">Runs when it was sent, and when it wasn't.</param>
    public void WriteLetter(string id, string name, Transform? under, Action? closed) =>
        Open<GiveGiftsPop>("PopGiveGifts", under)?.Show(closed, id, name);

    /// <summary>Offers the way out when gems are short, or gold by so much.</summary>
    public void ShowNotEnoughMark(Currency which, int gold, Action? ac) =>
        Open<NotEnoughPop>("PopNotEnough")?.Show(this, which, GameConfig.GetGoldToGem(gold), ac);
}
