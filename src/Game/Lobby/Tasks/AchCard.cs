using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Tasks;

/// <summary>
/// A medal. It is made three times, of bronze, silver and gold, and each time takes three stars. The first two medals have one step
/// only, which takes them straight to gold.
/// </summary>
public sealed class AchCard : BasePanel
{
    const int FirstWithStages = 2, StarsPerStage = 3, LastStage = 2;
    static readonly string[] ach_num = ["I", "II", "III"];
    static readonly Color[] ach_color = [new(0.792f, 0.271f, 0), new(0.753f, 0.753f, 0.753f), new(1, 0.694f, 0.035f)];
    static readonly Color[] engraving = [Color.FromRgb(0x6E3410), Color.FromRgb(0x47616F), Color.FromRgb(0x9C4A12)];

    /// <summary>What a kind of medal shows, on a ribbon of its own colour.</summary>
    static readonly Dictionary<string, (string Glyph, uint Ribbon)> looks = new()
    {
        [GameConfig.ACH_TYPE_WRITTEN] = ("icon_articles", 0x3B7BD0), [GameConfig.ACH_TYPE_CLAN] = ("icon_legion", 0x2FA38C),
        [GameConfig.ACH_TYPE_DONATE] = ("icon_give", 0x3FA37C),
        [GameConfig.ACH_TYPE_ARENA] = ("icon_course", 0x4580E8), [GameConfig.ACH_TYPE_SHIP] = ("icon_ship", 0x9067E6),
        [GameConfig.ACH_TYPE_WIN] = ("icon_swords", 0xD8434A),
        [GameConfig.ACH_TYPE_KILL] = ("icon_sunk", 0x5B7A8C), [GameConfig.ACH_TYPE_MVP] = ("icon_crown", 0xF0982C),
    };

    public Label labelAchName = null!, labelStage = null!, labelAchInfo = null!, labelUp = null!, labelGem = null!;
    public Sprite spriteStarBg = null!, spriteRibbon = null!, spriteGlyph = null!, spriteShine = null!, flashglow = null!;
    public Transform itemStar = null!, spriteGem = null!;
    public SceneObject achUp = null!, itemUnfinished = null!, itemFinished = null!, itemReady = null!;
    public ProgressBar progressAch = null!;
    public EventTrigger btnAch = null!, btnGo = null!;
    AchievementInfo info = null!;
    int row;
    Action? go;

    bool HasStages => row >= FirstWithStages;

    /// <param name="way">Leads to where the medal can be won; null where the sea does.</param>
    public void Show(AchievementInfo medal, int index, Action? way)
    {
        (info, row, go) = (medal, index, way);
        labelAchName.SetText(info.name);
        var (glyph, ribbon) = looks.GetValueOrDefault(info.type, ("icon_medal", 0x3B7BD0u));
        spriteGlyph.SpriteName = spriteShine.SpriteName = glyph;
        spriteRibbon.Color = Color.FromRgb(ribbon);
        BtnBindChangeEvent(btnAch, Claim);
        BtnBindChangeEvent(btnGo, way);
        Refresh(play: false);
    }

    /// <summary>How far the player is, and how many steps were claimed.</summary>
    (int Now, int Status) DealSelectAch()
    {
        if (Owner.AchieveValue(info.type) is { } now) return (now, Owner.ach.Steps(info.type));
        return (0, info.type == GameConfig.ACH_TYPE_ALL ? Owner.ach.honors : 0);
    }

    static int StageOf(int status) => Math.Min(status / StarsPerStage, LastStage);

    /// <param name="play">A step was just claimed: the way to the next one is counted up.</param>
    public void Refresh(bool play)
    {
        var (now, status) = DealSelectAch();
        var (stage, isComplete) = (StageOf(status), status >= Achievement.All);
        var step = isComplete ? StarsPerStage - 1 : status % StarsPerStage;
        var target = info.condition[stage][step];
        labelStage.Text = HasStages ? ach_num[stage] : "";
        ShowStar(stage, isComplete ? StarsPerStage : step);
        achUp.Active = false;
        // Where the settings offer an account, that is the shorter way.
        var canConnect = info.type == GameConfig.ACH_TYPE_WRITTEN && GameConfig.HasSocialAccounts();
        labelAchInfo.SetText(canConnect ? "Connect a sign-in account" : info.info[stage], target);
        (itemUnfinished.Active, itemFinished.Active) = (!isComplete, isComplete);
        var isReached = !isComplete && now >= target;
        labelGem.Text = Digits(info.gem[stage][step]);
        btnGo.Object.Active = go != null && !isReached;
        ShowButton(isReached && !play);
        progressAch.Object.Active = !isReached && go == null;
        if (play && !isComplete && go == null) Restart(ShowProgressAniamtion(now, target), "progress");
        else ShowProgress(now, target);
    }

    void ShowButton(bool canClaim)
    {
        btnAch.Object.Active = itemReady.Active = canClaim;
        btnAch.Object.Get<BoxCollider>()!.Enabled = canClaim;
    }

    void ShowProgress(int now, int target)
    {
        progressAch.Value = (float)now / target;
        labelUp.Text = $"{Digits(now)}/{Digits(target)}";
    }

    void ShowStar(int stage, int lit)
    {
        ShowMetal(stage);
        for (var i = 0; i < itemStar.ChildCount; i++)
        {
            var star = itemStar.GetChild(i).Object.Get<Sprite>()!;
            star.SpriteName = i < lit ? "glory_ach_star_" + Digits(stage) : "glory_ach_star_no";
            star.Alpha = 1;
        }
    }

    void ShowMetal(int stage)
    {
        spriteStarBg.SpriteName = "glory_ach_star_bg_" + Digits(stage);
        spriteGlyph.Color = engraving[stage];
    }

    void Claim() => RerodeviIO.AchievementMsg(reply =>
    {
        if (!reply.success) return;
        var before = Owner.gem;
        Owner.UpdateAchievements(reply);
        TalkingDataReport.Instance.PlayerAchievementRecord(Owner.id, Owner.name, before, Owner.gem - before, row);
        if (this.IsAlive()) Run(ClaimReward());
    }, Owner.id, row, info.type);

    IEnumerator<Wait> ClaimReward()
    {
        btnAch.Object.Get<BoxCollider>()!.Enabled = false;
        var fade = TweenAlpha.Begin(btnAch.Object, 0.3f, 0);
        masterControl.topInfo!.RefreshGem([spriteGem.Position]);
        var status = DealSelectAch().Status;
        yield return Wait.Until(Run(HasStages ? ShowStarAniamtion(status) : ShowSpecialAnimation()));
        fade.Remove();
        btnAch.Object.Get<Widget>()!.Alpha = 1;
        Refresh(play: true);
    }

    /// <summary>The star that was won falls into its place. The third one turns the medal into the next metal.</summary>
    IEnumerator<Wait> ShowStarAniamtion(int status)
    {
        var won = status - 1;
        var star = itemStar.GetChild(won % StarsPerStage).Object;
        star.Get<Sprite>()!.SpriteName = "glory_ach_star_" + Digits(StageOf(won));
        (star.Transform.LocalScale, star.Get<Widget>()!.Alpha) = (new(3, 3, 1), 0);
        TweenScale.Begin(star, 0.5f, Vector3.One, Easing.BounceOut);
        TweenAlpha.Begin(star, 0.5f, 1);
        yield return Wait.Seconds(0.5f);
        if (status % StarsPerStage > 0 || status >= Achievement.All) yield break;
        yield return Wait.Until(Run(Turn(StageOf(status))));
    }

    IEnumerator<Wait> ShowSpecialAnimation()
    {
        foreach (var star in itemStar.Children) star.Object.Get<Sprite>()!.SpriteName = "glory_ach_star_" + Digits(LastStage);
        yield return Wait.Until(Run(Turn(LastStage)));
    }

    /// <summary>The medal turns about its upright axis and comes round in another metal.</summary>
    IEnumerator<Wait> Turn(int stage)
    {
        const float Half = 0.2f;
        flashglow.Color = ach_color[stage];
        achUp.Restart();
        var medal = spriteStarBg.Object;
        TweenScale.Begin(medal, Half, new(0, 1, 1), Easing.EaseIn);
        yield return Wait.Seconds(Half);
        ShowMetal(stage);
        TweenScale.Begin(medal, Half, Vector3.One, Easing.EaseOut);
        yield return Wait.Seconds(Half);
    }

    IEnumerator<Wait> ShowProgressAniamtion(int now, int target)
    {
        const float Slowest = 30;
        var (shown, speed, goal) = (0f, 0f, Math.Min(now, target));
        progressAch.Object.Active = false;
        yield return Wait.Seconds(1);
        ShowProgress(0, target);
        progressAch.Object.Active = true;
        while (shown < goal)
        {
            yield return Wait.FrameEnd;
            shown = Math.Min(MathF.Max(MathSP.SmoothDamp(shown, now, ref speed, 0.6f, Clock.Delta), shown + Slowest * Clock.Delta), goal);
            ShowProgress((int)MathF.Ceiling(shown), target);
        }
        if (now < target) yield break;
        progressAch.Object.Active = false;
        ShowButton(true);
    }
}
