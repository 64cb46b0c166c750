using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Both teams side by side: while the battle runs, at its end, and at the end of a recording.</summary>
public sealed class ScoreTotalPop : BasePop
{
    enum Kind { Live, End, Replay }

    const int TEAM_LIMIT = GameConfig.SeatsOfSide;
    const string DATA_ICON = "switch_data_logo", OVERVIEW_ICON = "switch_overview_logo";
    const float Aside = 1950, MapHeight = 430, TimeHeight = 388;

    public EventTrigger btnClose = null!, btnSwitch = null!, touchMask = null!;
    public Label labelResult = null!, labelMap = null!, labelTime = null!, labelDate = null!;
    public Sprite spriteRL = null!, spriteRR = null!, sun = null!;
    public SceneObject tableResult = null!;
    public TextInput itemVC = null!;
    public QuickChat itemChat = null!;
    public ScoreSide itemSelf = null!, itemEnemy = null!;
    public AgoraModules voice = null!;

    readonly List<ScoreRow> rows = [];
    ResultTable table = null!;
    ResultData? selfData;
    Kind kind;

    /// <summary>During the training players are not yet talked to and compared, nor right after its last battle.</summary>
    static bool CheckIsInGuide() => GameCore.Instance.pd is not { IsTrained: true } player || player.arena == 1 && News.League.arenaUp > 0;

    bool IsSocial => kind == Kind.End && !CheckIsInGuide();

    public void FadeIn(ResultTable live, Action close)
    {
        kind = Kind.Live;
        Fill(live);
        touchMask.onPress.Add(close);
        // The battle goes on below, and holds the mouse.
        touchMask.Object.Get<KeyTouch>()!.Enabled = true;
        SlideIn();
    }

    /// <param name="hasResult">The lobby has told what the battle was worth.</param>
    public void Show(ResultTable result, bool hasResult)
    {
        kind = Kind.End;
        Fill(Ranked(result));
        var isWon = result.SelfScore > result.EnemyScore;
        labelResult.SetText(isWon ? "VICTORY" : result.SelfScore < result.EnemyScore ? "DEFEAT" : "DRAW");
        labelResult.Color = isWon ? Color.FromRgb(0xffeb04) : Color.White;
        spriteRL.SpriteName = spriteRR.SpriteName = isWon ? "victory_title_bg" : "defeat_title_bg";
        sun.Object.Active = isWon;
        labelDate.Text = Clock.UtcNow.ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        BindLeave(hasResult);
        AutoDebug.Instance.LeaveBattle();
    }

    public void ShowOnReplay(ResultTable result)
    {
        kind = Kind.Replay;
        Fill(Ranked(result));
        labelResult.Text = labelDate.Text = "";
        tableResult.Active = false;
        labelTime.Align = Align.Center;
        (labelMap.Transform.LocalPosition, labelTime.Transform.LocalPosition) = (new(0, MapHeight, 0), new(0, TimeHeight, 0));
        BindLeave(hasResult: true);
        SlideIn();
        if (result.SelfScore >= result.EnemyScore) itemSelf.Stamp(result.SelfScore == result.EnemyScore ? "DRAW" : "VICTORY");
        if (result.SelfScore <= result.EnemyScore) itemEnemy.Stamp(result.SelfScore == result.EnemyScore ? "DRAW" : "VICTORY");
    }

    static ResultTable Ranked(ResultTable result)
    {
        static List<ResultData> Order(List<ResultData> side) =>
        [
            .. side.OrderByDescending(static row => row.GetMvpScore())
                .ThenByDescending(static row => row.isMvp)
                .ThenBy(static row => row.name, StringComparer.CurrentCulture),
        ];
        return result with { Self = Order(result.Self), Enemy = Order(result.Enemy) };
    }

    void Fill(ResultTable result)
    {
        table = result;
        selfData = result.Self.Find(static row => row.isSelf);
        var isLive = kind == Kind.Live;
        foreach (var part in new Component[] { labelResult, labelMap, labelTime, labelDate, btnClose }) part.Object.Active = !isLive;
        tableResult.Active = !isLive;
        labelMap.SetText((result.Self.FirstOrDefault() ?? result.Enemy.FirstOrDefault())?.map ?? "");
        labelTime.Text = GetSpecialTimeFormat(result.Seconds);
        rows.AddRange(itemSelf.Fill(result.Self, TEAM_LIMIT, true, !isLive));
        rows.AddRange(itemEnemy.Fill(result.Enemy, TEAM_LIMIT, false, !isLive));
        if (!isLive) ShowBest();
        InitTalk();
        InitSwitch();
        if (IsSocial && selfData is { } self)
        {
            foreach (var row in rows) row.BindLike(self);
            Run(PraiseNotices(self));
        }
    }

    /// <summary>The best of each side; on a draw the own side counts as the winner.</summary>
    void ShowBest()
    {
        var isChinese = TextTool.Instance.IsChinese();
        foreach (var row in rows)
        {
            if (row.Data is not { isMvp: true } data) continue;
            var hasWon = data.team == GameBattle.selfTeamId == table.SelfScore >= table.EnemyScore;
            row.spriteMvp.Object.Active = true;
            row.spriteMvp.SpriteName = (hasWon, isChinese) switch
            {
                (true, false) => "total_mvp_logo",
                (true, true) => "total_mvp_logo_zh",
                (false, false) => "total_mvp_d_logo",
                (false, true) => "total_mvp_logo_d_zh",
            };
        }
    }

    void InitTalk()
    {
        voice.Object.Active = kind == Kind.End;
        itemChat.Object.Active = IsSocial;
        itemVC.Object.Active = IsSocial && GameCore.Instance.pd!.extData.CheckIsVip();
        if (IsSocial) itemChat.Init(GameCore.Instance.pd!.clientConfig.syschatResult, "SYSCHAT_RESULT_", ShowCurrentMsg, 0);
        if (itemVC.Object.Active) GameCore.Instance.SendChatByCustom(itemVC, ShowCurrentMsg);
    }

    public void ShowCurrentMsg(uint id, string msg)
    {
        if (!this.IsAlive() || msg == "") return;
        rows.Find(row => row.Data is { } data && data.GetId() == id && data.team == GameBattle.selfTeamId)?.Say(msg);
    }

    void InitSwitch()
    {
        btnSwitch.Object.Active = kind != Kind.Live && !CheckIsInGuide();
        if (!btnSwitch.Object.Active) return;
        var (icon, label) = (btnSwitch.Child<Sprite>("SpriteIcon"), btnSwitch.Child<Label>("LabelName"));
        itemSelf.FillData();
        itemEnemy.FillData();
        var showsData = false;
        Offer();
        BtnBindChangeEvent(btnSwitch, () =>
        {
            showsData = !showsData;
            itemSelf.ShowData(showsData);
            itemEnemy.ShowData(showsData);
            Offer();
        });

        // The button names what it would show.
        void Offer()
        {
            icon.SpriteName = showsData ? OVERVIEW_ICON : DATA_ICON;
            label.SetText(showsData ? "Overview" : "Data");
        }
    }

    void SlideIn()
    {
        if (Object.Get<Panel>() is { } panel) panel.Alpha = 0;
        TweenAlpha.Begin(Object, 0.3f, 1, Easing.EaseIn);
        foreach (var (side, from) in new[] { (itemSelf, -Aside), (itemEnemy, Aside) })
        {
            var place = side.Transform.LocalPosition;
            side.Transform.LocalPosition = place with { X = place.X + from };
            TweenPosition.Begin(side.Object, 0.3f, place, Easing.EaseIn);
        }
    }

    /// <summary>Without a result the lobby is asked again: its figures would be wrong.</summary>
    void BindLeave(bool hasResult) => BtnBindChangeEvent(btnClose, () =>
    {
        if (hasResult)
        {
            GameCore.Instance.ToRerOdevi();
            return;
        }
        TipTools.ShowMaskLoading();
        RerodeviIO.GetBattleResultMsg(static reply =>
        {
            TipTools.CloseMaskLoading();
            if (reply is not { success: true, empty: false })
            {
                GameCore.Instance.ReStart();
                return;
            }
            GameCore.Instance.RefreshBattleResultData(reply);
            GameCore.Instance.ToRerOdevi();
        }, GameCore.Instance.pd!.id, true);
    });

    protected override void LateStep()
    {
        if (kind == Kind.Replay) return;
        var left = GameCore.Instance.GetBattleLeavePlayerIds();
        foreach (var row in rows)
        {
            if (kind == Kind.Live) row.RefreshLive();
            if (CheckIsInGuide()) continue;
            row.ShowVoice(kind == Kind.End && row.Data is { } data && left?.Contains(data.GetId()) == true);
            if (kind == Kind.End && selfData is { } self) row.ShowLikes(self);
        }
        if (kind != Kind.Live) return;
        itemSelf.Rank();
        itemEnemy.Rank();
    }

    IEnumerator<Wait> PraiseNotices(ResultData self)
    {
        yield return Wait.Seconds(0.3f);
        while (true)
        {
            foreach (var giver in self.untoldLikes.ToArray())
            {
                self.untoldLikes.Remove(giver);
                if (rows.Find(row => row.Data?.GetId() == giver)?.Data is not { } from) continue;
                var notice = ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemPraiseInfo", btnClose.Transform.Parent)?.Get<PraiseNotice>();
                notice?.Show(from, from.team == self.team);
                yield return Wait.Seconds(1.5f);
            }
            yield return Wait.FrameEnd;
        }
    }

    /// <summary>Empty for nothing; whole seconds are cut.</summary>
    public static string GetSpecialTimeFormat(int time) => time <= 0 ? "" : GameTime.MinutesSeconds(time).PadLeft(5, '0');
}
