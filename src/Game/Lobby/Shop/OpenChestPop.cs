using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Shop;

/// <summary>
/// A chest drops, opens, and gives one thing after the other, the dearest last. A press while something moves jumps to its end and
/// goes on by itself; a press at rest goes on at once.
/// </summary>
public sealed partial class OpenChestPop : BasePop
{
    const float FadeTime = 0.12f, DropTime = 0.2f, BurstTime = 0.47f, CardTime = 0.23f, LeaveTime = 0.16f, SkipPause = 0.3f;

    /// <summary>What a part sounds like, by the quality of its ship.</summary>
    public static readonly IReadOnlyList<string> e_list = ["card_whilt", "card_blue", "card_purple", "card_orange", "card_red"];

    public EventTrigger btnNext = null!, btnGo = null!;
    public Transform spriteCount = null!, itemGet = null!, chestModel = null!, itemQuality = null!;
    public Sprite spriteFrame = null!, ground = null!, halo = null!;
    public Picture rays = null!;
    public MoneyCard itemGold = null!;
    public PartCard itemProp = null!;
    public Table tableGold = null!;
    public SceneObject spriteNew = null!, showParticle = null!, chestParticle = null!, thud = null!;
    public Picture closed = null!, opened = null!, spriteArena = null!;
    /// <summary>Of the burst, in the colour of what comes next.</summary>
    public Widget lightOut = null!, beamOut = null!;
    public SceneObject mvpIcon = null!;
    /// <summary>The festival's, on the open chest; the closed one wears its colours.</summary>
    SceneObject? sign;
    Vector3 cardPlace;
    int s_count;
    /// <summary>A press has asked for the end of what moves; one is awaited.</summary>
    bool stop, clickHappen;

    /// <summary>No battle starts meanwhile. Until it opens, the mask of its command keeps everybody from one.</summary>
    public static bool isOpen => Stage.Current.FindAny<OpenChestPop>() != null;

    public ChestHaul Haul { get; private set; } = new();

    public void Show(MasterControl mc, ChestHaul haul, int quality, int origin, int cost, int arena, bool isMvp, string holiday)
    {
        Stage.Keyboard.Listen(this);
        Haul = haul;
        haul.openInfos.Sort(static (a, b) => a.rank.CompareTo(b.rank));
        TalkingDataReport.Instance.PlayerOpenChestRecord(Owner.id, Owner.name, arena, quality, cost, origin, haul);
        s_count = haul.count;
        if (s_count == 0)
        {
            Object.Destroy();
            return;
        }
        // Paid for parts that no ship has room for: it flies in when all has been seen.
        if (haul.outGold > 0 && mc.topInfo is { } bar)
        {
            bar.RefreshGoldNotPlay(Owner.gold - haul.outGold);
            bar.RefreshGold(null, Wait.Until(static () => !isOpen));
        }
        Object.Get<Panel>()!.Alpha = 0;
        TweenAlpha.Begin(Object, FadeTime, 1);
        cardPlace = spriteFrame.Transform.LocalPosition;
        ShowChest(Math.Clamp(quality, 0, 9), arena, isMvp, holiday);
        spriteCount.Object.Active = showParticle.Active = chestParticle.Active = itemGet.Object.Active = false;
        ClearCard();
        btnNext.onPress.Add(Next);
        btnGo.onPress.Add(Next);
        Run(Open(holiday));
    }

    void ShowChest(int quality, int arena, bool isMvp, string holiday)
    {
        var paint = ChestPaint(quality);
        ground.Color = Color.Lerp(Color.Black, paint, 0.33f);
        rays.Color = paint.Fade(0.6f);
        halo.Color = Color.Lerp(paint, Color.White, 0.3f).Fade(0.5f);
        sign = holiday.Length > 0 ? chestModel.Find(holiday)?.Object : null;
        closed.Path = sign != null ? $"art/Festival#{ChestImg(quality)}_{holiday.ToLowerInvariant()}" : "art/Chests#" + ChestImg(quality);
        opened.Path = "art/large/Fleet#open_chest_" + Digits(quality);
        opened.Object.Active = false;
        foreach (var back in spriteCount.Object.AllBelow<Sprite>()) back.SpriteName = "card_back_" + Digits(quality);
        mvpIcon.Active = isMvp;
        ShowSpecialMVP(mvpIcon.Transform);
        spriteArena.Object.Active = arena > 0;
        spriteArena.Path = "art/Chests#top_arena_" + Digits(Math.Max(arena, 0));
    }

    protected override void Back() => Next();

    void Next()
    {
        if (clickHappen) clickHappen = false;
        else stop = true;
    }

    IEnumerator<Wait> Open(string holiday)
    {
        AudioTools.Instance.PlayOE("ChestDropDown");
        var rest = chestModel.LocalPosition;
        chestModel.LocalPosition = rest + new Vector3(0, Stage.Display.Canvas.Y, 0);
        TweenPosition.Begin(chestModel.Object, DropTime, rest, Easing.EaseIn);
        yield return Wait.Seconds(DropTime);
        chestModel.LocalPosition = rest;
        thud.Active = true;
        Recoil(new(1.06f, 0.94f, 1));
        if (holiday.Length > 0) AudioTools.Instance.PlayOE(holiday.ToLowerInvariant() + "Holiday");
        yield return Wait.Seconds(0.3f);
        ShowCount();
        // It rattles with light in its gap and crouches, then the lid flies up.
        chestModel.Object.Get<Clip>()!.Play();
        yield return Wait.Seconds(0.2f);
        TweenScale.Begin(chestModel.Object, 0.1f, new(1.08f, 0.88f, 1), Easing.EaseOut);
        yield return Wait.Seconds(0.1f);
        Recoil(new(0.94f, 1.1f, 1));
        (closed.Object.Active, opened.Object.Active, chestParticle.Active) = (false, true, true);
        if (sign != null) sign.Active = true;
        while (Haul.count > 0)
        {
            stop = false;
            var info = Haul.openInfos[s_count - Haul.count];
            yield return Wait.Until(Run(info.IsMoney ? ShowMoney(info) : ShowPart(info)));
            yield return Wait.Until(Run(Rest()));
        }
        stop = false;
        DismissCard();
        TweenPosition.Begin(chestModel.Object, LeaveTime, rest - new Vector3(0, Stage.Display.Canvas.Y / 2, 0), Easing.EaseIn);
        yield return Wait.Seconds(LeaveTime);
        ClearCard();
        chestModel.Object.Active = false;
        yield return Wait.Until(Run(ShowAll()));
        Haul.count--;
        yield return Wait.Until(Run(Rest()));
        Close();
    }

    void Recoil(Vector3 from)
    {
        chestModel.LocalScale = from;
        TweenScale.Begin(chestModel.Object, 0.25f, Vector3.One, Easing.BounceIn);
    }

    /// <summary>Time for a movement, unless a press cuts it short.</summary>
    Wait Pause(float seconds)
    {
        var end = Clock.Time + seconds;
        return Wait.Until(() => stop || Clock.Time >= end);
    }

    /// <summary>Waits for the player, or just a moment for one who is in a hurry.</summary>
    IEnumerator<Wait> Rest()
    {
        if (stop)
        {
            yield return Wait.Seconds(SkipPause);
            yield break;
        }
        yield return Wait.NextFrame;
        clickHappen = true;
        yield return Wait.Until(() => !clickHappen);
    }

    void ShowCount()
    {
        spriteCount.Object.Active = Haul.count > 0;
        spriteCount.Child<Label>("LabelCount").Text = Digits(Haul.count);
        var backs = spriteCount.Object.AllBelow<Sprite>();
        for (var i = 0; i < backs.Count; i++) backs[i].Object.Active = backs.Count - i <= Haul.count;
        spriteCount.LocalScale = new(0.8f);
        TweenScale.Begin(spriteCount.Object, 0.2f, Vector3.One, Easing.BounceIn);
    }

    /// <summary>What has been seen makes room for the next.</summary>
    void DismissCard()
    {
        var card = spriteFrame.Transform;
        var way = Stage.Display.Canvas.X / 2 + spriteFrame.Size.X;
        TweenPosition.Begin(card.Object, LeaveTime, card.LocalPosition - new Vector3(way, 0, 0), Easing.EaseIn);
        foreach (var light in itemQuality.Children) light.Object.Active = false;
    }

    void ClearCard()
    {
        spriteFrame.Transform.LocalScale = Vector3.Zero;
        itemGold.Object.Active = itemProp.Object.Active = false;
    }

    void Close() => TweenAlpha.Begin(Object, FadeTime, 0).OnFinished = Object.Destroy;
}
