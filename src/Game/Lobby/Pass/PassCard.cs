using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Pass;

/// <summary>A reward of the pass below its level's flag, with its stretch of the course on both sides.</summary>
public sealed class PassCard : Component
{
    const int Reached = 9, Taken = 10, Ahead = 8;
    static readonly Vector2 chestSize = new(256, 225), moneySize = new(172, 172);
    static readonly Vector3 chestPlace = new(0, 25, 0), moneyPlace = new(0, 62, 0);

    public Sprite spriteLevel = null!, spriteLF = null!, spriteRF = null!, spriteRPB = null!, spriteIcon = null!, spritePT = null!,
        spriteVeil = null!;
    public SceneObject spriteLB = null!, spriteRB = null!, spriteReady = null!, spriteOK = null!;
    public Label labelLevel = null!, labelNum = null!, labelFree = null!;
    public EventTrigger btnClaim = null!, spriteLock = null!;

    static PassInfo Pass => GameCore.Instance.pd!.passport;
    static List<PassReward> Rewards => PassDB.passRewards;

    /// <summary>The quality of the chest that a level gives; null where it gives money.</summary>
    public static int? ChestOf(int row)
    {
        var reward = Rewards[row].reward;
        return reward.StartsWith("chest", StringComparison.Ordinal) ? Rules.ChestQuality(reward) : null;
    }

    public void Show(int row)
    {
        var (isLocked, isClaimed) = (!Pass.IsOpen(row), Pass.claims[row]);
        spriteLB.Active = row > 0;
        spriteRB.Active = row < Rewards.Count - 1;
        (spriteLF.FillAmount, spriteRF.FillAmount) = (LeftFill(row), RightFill(row));
        spriteLevel.SpriteName = "Icon_Pass_" + BasePanel.Digits(isLocked ? Ahead : isClaimed ? Taken : Reached);
        labelLevel.Text = BasePanel.Digits(row + 1);
        labelLevel.Color = Color.Palette[isLocked ? "ice" : isClaimed ? "foam" : "rust"];
        ShowReward(Rewards[row], ChestOf(row));
        spriteReady.Active = btnClaim.Object.Active = Pass.CanClaim(row);
        spriteLock.Object.Active = isLocked;
        spriteOK.Active = isClaimed && !isLocked;
        spriteVeil.Alpha = isLocked ? 0.28f : isClaimed ? 0.56f : 0;
    }

    void ShowReward(PassReward reward, int? chest)
    {
        spriteRPB.SpriteName = "Frame_Pass_" + BasePanel.Digits(reward.pass);
        labelNum.Text = reward.reward_cnt > 1 ? BasePanel.AutoAddComma(reward.reward_cnt) : "";
        labelFree.Object.Active = reward.pass == 0;
        spritePT.SpriteName = reward.pass > 0 ? "Icon_Pass_" + BasePanel.Digits(reward.pass) : "";
        spriteIcon.SpriteName = GetRewardSpriteName(reward.reward, chest);
        (spriteIcon.Size, spriteIcon.Transform.LocalPosition) = chest != null ? (chestSize, chestPlace) : (moneySize, moneyPlace);
    }

    static string GetRewardSpriteName(string reward, int? chest) => chest is { } quality ? BasePanel.ChestImg(quality) : reward switch
    {
        "gold" => "reward_gold",
        "diamond" => "reward_gem",
        _ => "",
    };

    // The line between two flags belongs half to each: it stops where the kills stand.
    static float Half => Pass.kills_per_level * 0.5f;
    static float LeftFill(int row) =>
        (row - Pass.passport_level) switch { <= 0 => 1, 1 => Math.Clamp((Pass.level_progress - Half) / Half, 0, 1), _ => 0 };
    static float RightFill(int row) =>
        row == Rewards.Count - 1 ? 0 : (row - Pass.passport_level) switch { < 0 => 1, 0 => Math.Clamp(Pass.level_progress / Half, 0, 1), _ => 0 };

    /// <summary>The veil falls, and the check lands on it.</summary>
    public void PlayClaimed()
    {
        var veil = spriteVeil.Alpha;
        spriteVeil.Alpha = 0;
        TweenAlpha.Begin(spriteVeil.Object, 0.25f, veil, Easing.EaseOut);
        spriteOK.Transform.LocalScale = new(2, 2, 1);
        TweenScale.Begin(spriteOK, 0.25f, Vector3.One, Easing.EaseIn);
    }
}
