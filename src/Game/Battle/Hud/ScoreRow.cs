using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Hud;

/// <summary>A player's line on the board.</summary>
public sealed class ScoreRow : Component
{
    public static readonly Color SELF_NAME_COLOR = SideColors.Self, ALLY_NAME_COLOR = SideColors.Own, ENEMY_NAME_COLOR = SideColors.Enemy;

    public Sprite spriteScoreBg = null!, spriteRegion = null!, spriteLevel = null!, spriteType = null!, spriteLv = null!;
    public Sprite spriteVoice = null!, spriteMvp = null!;
    public SceneObject tableScore = null!, itemKDA = null!, itemShip = null!, itemPercent = null!, itemPraise = null!, itemChatMsg = null!;
    public SceneObject spriteWifi = null!, spriteDead = null!;
    public Label labelName = null!, labelClan = null!, labelShipName = null!, labelMsg = null!;
    public Label labelElim = null!, labelDead = null!, labelAssist = null!, labelScore = null!, labelReborn = null!;
    public EventTrigger btnPraise = null!;
    public Sprite spritePraise = null!, spriteMP = null!;
    public Label labelLikes = null!;
    /// <summary>Damage, defence, containment and experience: each a figure, a bar and its share.</summary>
    public List<Label> points = [], shares = [];
    public List<ProgressBar> bars = [];

    public static Color NameColor(bool isSelf, TEAM_TYPE team) =>
        isSelf ? SELF_NAME_COLOR : team == GameBattle.selfTeamId ? ALLY_NAME_COLOR : ENEMY_NAME_COLOR;

    /// <summary>Null for a seat that nobody has.</summary>
    public ResultData? Data { get; private set; }

    public void Fill(ResultData? row, bool isOwnSide, bool showsScore)
    {
        Data = row;
        spriteScoreBg.SpriteName = row is { isSelf: true } ? "list_player_self" : isOwnSide ? "list_player_blue" : "list_player_red";
        tableScore.Active = row != null;
        foreach (var part in new[] { itemPercent, spriteDead, itemChatMsg, itemPraise, spriteVoice.Object, spriteMvp.Object }) part.Active = false;
        if (row == null) return;
        var color = SideColors.Of(isOwnSide);
        (labelName.Text, labelName.Color, labelClan.Text) = (row.name, row.isSelf ? SELF_NAME_COLOR : color, row.legion);
        (spriteRegion.SpriteName, spriteType.SpriteName) = (row.country, row.type);
        spriteLv.SpriteName = BasePanel.ShipLvImage(row.shipId, row.shipLv);
        labelShipName.SetText(row.shipName);
        (labelScore.Text, labelScore.Color) = (showsScore ? row.GetMvpScore().ToString("F1", CultureInfo.InvariantCulture) : "", color);
        Refresh(row.captionLevel, row.killNum, row.deadNum, row.score, row.disconnect);
    }

    void Refresh(int level, int kills, int deaths, int assists, bool isGone)
    {
        spriteLevel.SpriteName = ShipUI.LevelImage(level);
        (labelElim.Text, labelDead.Text, labelAssist.Text) = (BasePanel.Digits(kills), BasePanel.Digits(deaths), BasePanel.Digits(assists));
        spriteWifi.Active = isGone;
    }

    /// <summary>What goes on changing while the battle runs.</summary>
    public void RefreshLive()
    {
        if (Data is not { pShip: var ship }) return;
        spriteDead.Active = ship.reBorn > 0;
        labelReborn.Text = BasePanel.Digits(ship.reBorn);
        Refresh(ship.GetCaptainLevel(), ship.killCount, ship.deadCount, ship.assistCount, ship.disconnect);
    }

    /// <summary>The order of the running battle.</summary>
    public float LiveWorth => Data is { pShip: var ship } ? ship.assistCount * 0.5f + ship.killCount - ship.deadCount : -100;

    /// <param name="best">The side's greatest share of each kind.</param>
    public void FillData(float[] best)
    {
        if (Data is not { } row) return;
        for (var i = 0; i < points.Count; i++)
        {
            var (point, share) = Part(row.pScore, i);
            points[i].Text = point.ToString(CultureInfo.InvariantCulture);
            bars[i].Value = best[i] > 0 ? share / best[i] : 0;
            shares[i].Text = (share * 100).ToString("F1", CultureInfo.InvariantCulture) + "%";
        }
    }

    public static (uint Points, float Share) Part(PB_TN_SC_PlayerScore? score, int kind) => (score, kind) switch
    {
        (null, _) => default,
        (_, 0) => (score.damage_point, score.damage_percent),
        (_, 1) => (score.capture_point, score.capture_percent),
        (_, 2) => (score.contain_point, score.contain_percent),
        _ => (score.exp_point, score.exp_percent),
    };

    public void ShowData(bool showsData)
    {
        itemPercent.Active = showsData;
        itemKDA.Active = itemShip.Active = !showsData;
    }

    public void ShowVoice(bool hasLeft)
    {
        if (Data is not { } row) return;
        var sign = spriteWifi.Active ? "" : hasLeft ? "logo_exit" : VoiceOf(row);
        (spriteVoice.Object.Active, spriteVoice.SpriteName) = (sign != "", sign);
    }

    /// <summary>Only the own side is heard.</summary>
    static string VoiceOf(ResultData row) => row.team != GameBattle.selfTeamId ? "" : row.pShip.playerVoice switch
    {
        { speak: true } => "logo_speak",
        { hear: true } => "logo_hear",
        _ => "",
    };

    public void BindLike(ResultData self)
    {
        itemPraise.Active = Data != null;
        btnPraise.onPress.Add(() =>
        {
            AudioTools.Instance.PlayOE("ClickBtn");
            GameCore.Instance.battle?.batNet.LikePlayer(self.GetId(), Data!.GetId());
        });
        ShowLikes(self);
    }

    /// <summary>A button until the own like has come back from the server, then a count; the own row has the count alone.</summary>
    public void ShowLikes(ResultData self)
    {
        if (Data is not { } row) return;
        var hasLiked = row.byLikes.Contains(self.GetId());
        var isMutual = hasLiked && row.toLikes.Contains(self.GetId());
        btnPraise.Object.Active = !hasLiked && row != self;
        spriteMP.Object.Active = isMutual;
        spritePraise.Object.Active = hasLiked && !isMutual || row == self && row.byLikes.Count > 0;
        labelLikes.Text = spriteMP.Object.Active || spritePraise.Object.Active ? BasePanel.Digits(row.byLikes.Count) : "";
    }

    public void Say(string msg)
    {
        itemChatMsg.Active = true;
        labelMsg.Text = BatUISource.Said(msg);
        itemChatMsg.Transform.LocalScale = Vector3.One;
        TweenScale.Begin(itemChatMsg, 0.3f, Vector3.Zero).Delay = 3;
    }
}
