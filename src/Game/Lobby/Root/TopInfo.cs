using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Root;

/// <summary>
/// The bar above: who plays, what the player owns, and the ways to settings, mail and recorded battles.
/// What was won flies into it and counts up.
/// </summary>
public sealed partial class TopInfo : BasePanel
{
    static readonly Vector3 V_BEGIN = new(0, 100, 0), V_END = new(0, -3, 0);

    const float ShortName = 172, NameLeft = 72, ArenaLeft = 273;

    public Transform itemTween = null!, menuPlayerInfo = null!, menuArena = null!, menuDebirs = null!, menuGold = null!, menuGem = null!,
        menuSet = null!, menuEmail = null!, menuRecord = null!, receiveOnline = null!;

    /// <summary>The captain's level for which the decks were kept last.</summary>
    public int levelRecord;
    Purse gold = null!, gem = null!, debirs = null!;

    public override void Init(MasterControl mc)
    {
        News.Bars.emailMarkRefresh = News.Bars.setMarkRefresh = true;
        var player = mc.player!;
        gold = new(this, menuGold, () => player.gold - News.Bars.goldAddByTask - News.Bars.goldAddByBattle, UIRevRes.ShowGoldRev);
        gem = new(this, menuGem, () => player.gem, UIRevRes.ShowGemRev);
        levelRecord = player.crew.caption.level;
        debirs = new(this, menuDebirs, () => player.dust, UIRevRes.ShowDebirsRev);
        Run(FollowAccount());
        InitWidgets();
        BindButtons();
        Run(SlideIn());
    }

    void InitWidgets()
    {
        RefreshName();
        receiveOnline.Object.Active = false;
        foreach (var menu in new[] { menuArena, menuDebirs, menuGold, menuGem }) menu.Child<SceneObject>("ParticleEffect").Active = false;
        foreach (var menu in new[] { menuArena, menuSet, menuEmail }) menu.Child<SceneObject>("SpriteMark").Active = false;
        RefreshArena();
        RefreshScoreNotPlay(-1);
        RefreshScoreProgress(News.League.arenaUp);
        menuDebirs.Object.Active = Owner.CheckCrewOpen(-1);
        menuRecord.Object.Active = menuEmail.Object.Active = Owner.IsTrained;
        itemTween.LocalPosition = V_BEGIN;
    }

    void BindButtons()
    {
        var mc = masterControl;
        Bind(menuPlayerInfo, static () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Player, Owner.id));
        Bind(menuArena, () => Open("PopLeagueReward")?.Show(mc));
        Bind(menuSet, () => Open("PopSet")?.Show(mc, null));
        Bind(menuEmail, () => Open("PopEmail")?.Show(mc));
        Bind(menuRecord, () => { if (!IsHeldByRoom()) ShowBattleRecord(); });
        Bind(menuDebirs, () => mc.ForwardCrewItem(CrewMenu.Files));
        Bind(menuGold, () => mc.ForwardShopItem(ShopMenu.Gold));

        void Bind(Transform menu, Action action) => BtnBindChangeEvent(EventTrigger.Get(menu.Object), action);
    }

    IEnumerator<Wait> SlideIn()
    {
        yield return Wait.Seconds(0.2f);
        TweenPosition.Begin(itemTween.Object, 0.3f, V_END, Easing.EaseIn);
        yield return Wait.Seconds(0.5f);
        Run(ShowDonations());
        Run(ShowTeams());
        Run(ShowClanNews());
    }

    public void ShowBattleRecord() => Open("PopBattleRecord")?.Show(masterControl);

    public void RefreshName()
    {
        var name = menuPlayerInfo.Child<Label>("LabelName");
        name.Text = Owner.name;
        // The league moves aside for a long one.
        var width = Math.Clamp(name.WidthOf(Owner.name), ShortName, name.Width);
        menuPlayerInfo.Object.Get<Widget>()!.Width = NameLeft + width;
        menuArena.LocalPosition = menuArena.LocalPosition with { X = ArenaLeft + width };
        menuPlayerInfo.Child<Sprite>("SpriteRegion").SpriteName = GameConfig.FlagUIFilter("Flag", Owner.region);
    }

    public void DisableTopMenus() => SetMenus(false);
    public void EnableTopMenus() => SetMenus(true);

    void SetMenus(bool isOn)
    {
        if (isOn) RestoreSprite(Transform, false);
        else DisableSprite(Transform, false);
        foreach (var menu in new[] { menuPlayerInfo, menuArena, menuDebirs, menuGold, menuGem, menuSet, menuEmail, menuRecord })
            if (menu.Object.Get<BoxCollider>() is { } touch) touch.Enabled = isOn;
        // White stays white without its colour.
        Sprite[] glyphs = [menuRecord.Child<Sprite>("SpriteRecord"), menuEmail.Child<Sprite>("SpriteEmail"), menuSet.Child<Sprite>("SpriteSet")];
        foreach (var glyph in glyphs)
            glyph.Color = isOn ? Color.Palette["foam"] : DISABLE_GRAY_COLOR;
    }

    // Gold, gems and dust. They follow the account by themselves: only a gain that is to fly in has to be told, in the frame in which
    // the account changes.

    IEnumerator<Wait> FollowAccount()
    {
        for (; ; )
        {
            gold.Follow();
            gem.Follow();
            debirs.Follow();
            yield return Wait.NextFrame;
        }
    }

    public int goldRecord => gold.Shown;
    public int gemRecord => gem.Shown;
    public int debirsRecord => debirs.Shown;

    /// <param name="first">What the gain waits for before it flies.</param>
    public void RefreshGold(List<Vector3>? from = null, Wait? first = null) => gold.CountUp(from, first);
    public void RefreshGem(List<Vector3>? from = null, Wait? first = null) => gem.CountUp(from, first);
    public void RefreshDebirs(List<Vector3>? from = null, Wait? first = null) => debirs.CountUp(from, first);

    /// <param name="v">What is missing to the account is still to be counted up; below 0 for nothing.</param>
    public void RefreshGoldNotPlay(int v) => gold.Show(v);
    public void RefreshGemNotPlay(int v) => gem.Show(v);
    public void RefreshDebirsNotPlay(int v) => debirs.Show(v);

    /// <summary>Trade tokens fly to the ship tab, which has their counters.</summary>
    public void RefreshTT(int change, int quality, List<Vector3>? from = null) =>
        UIRevRes.ShowTradeRev(GetMoveNum(change), quality, StartOf(from), masterControl.bottomMenu!.GetBtnShipPos(), FlySpread, FlyTime, FlyDelay);

    /// <summary>A captain of a higher level has room for more crew: the decks are kept.</summary>
    /// <param name="from">As for its kin; nothing flies from there.</param>
    public void RefreshCrewExp(List<Vector3>? from = null)
    {
        if (Owner.crew.caption.level <= levelRecord) return;
        levelRecord = Owner.crew.caption.level;
        Owner.AutoSaveCrewDecks(false, false);
    }

    const float FlySpread = 160, FlyTime = 0.8f, FlyDelay = 0.2f, Arrives = 1.2f, CountTime = 1 / 3f;

    static Vector3 StartOf(List<Vector3>? from) => from is { Count: > 0 } ? from[0] : Vector3.Zero;

    /// <summary>How many icons fly for a gain.</summary>
    public static int GetMoveNum(int diff) => diff switch
    {
        <= 20 => diff,
        <= 100 => Math.Max(diff / 3, 20),
        <= 1000 => Math.Max(diff / 20, 35),
        <= 10_000 => Math.Max(diff / 100, 50),
        <= 75_000 => Math.Max(diff / 500, 100),
        _ => 150,
    };

    /// <summary>123,456 is "123.4K": never more than the player has, but 99,999,999 is "100M".</summary>
    public static string Short(int n)
    {
        var amount = (long)(float)n;
        return n switch
        {
            <= 999 => Digits(n),
            < 100_000 => Cut(10, 100) + "K",
            < 1_000_000 => Cut(100, 10) + "K",
            < 100_000_000 => Cut(10_000, 100) + "M",
            < 1_000_000_000 => Cut(100_000, 10) + "M",
            _ => Cut(10_000_000, 100) + "B",
        };

        string Cut(int step, int parts) => ((double)(amount / step) / parts).ToString(CultureInfo.InvariantCulture);
    }

    delegate void FlyIn(int count, Vector3 from, Vector3 to, float spread, float time, float delay);

    /// <summary>One counter: what the player owns, less the gain that is still on its way.</summary>
    sealed class Purse(TopInfo bar, Transform at, Func<int> owned, FlyIn fly)
    {
        readonly Label label = at.Child<Label>("LabelNum");
        readonly SceneObject effect = at.Child<SceneObject>("ParticleEffect");
        int coming;

        public int Shown { get; private set; } = -1;

        public void Follow()
        {
            // Of a gain that has not landed some may be spent already.
            var value = Math.Max(owned() - coming, 0);
            if (value == Shown) return;
            Shown = value;
            label.Text = Short(value);
        }

        public void Show(int value)
        {
            coming = value < 0 ? 0 : owned() - value;
            Follow();
        }

        public void CountUp(List<Vector3>? from, Wait? first) => bar.Restart(Count(StartOf(from), first), at.Name);

        IEnumerator<Wait> Count(Vector3 from, Wait? first)
        {
            coming = owned() - Shown;
            if (coming > 0)
            {
                if (first is { } wait) yield return wait;
                // A newcomer's first crystals open the crew.
                at.Object.Active = true;
                fly(GetMoveNum(coming), from, effect.Transform.Position, FlySpread, FlyTime, FlyDelay);
                yield return Wait.Seconds(Arrives);
                effect.Restart();
                yield return Wait.Seconds(0.1f);
                AudioTools.Instance.PlayOE("BullionRecharge");
                var whole = coming;
                foreach (var share in bar.Clock.Through(CountTime))
                {
                    coming = whole - (int)(whole * share);
                    Follow();
                    yield return Wait.FrameEnd;
                }
            }
            Show(-1);
            effect.Active = false;
        }
    }
}
