using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Battle.Hud;

/// <summary>What a battle has earned: gold, a chest for a victory, and trophies won or lost.</summary>
public sealed class RewardPop : BasePop
{
    sealed record Look(string Logo, string Word, Color Color, Color Outline);

    static readonly Look victory = new("victory_logo", "VICTORY", Color.FromRgb(0xf8d67b), Color.FromRgb(0xd89d51));
    static readonly Look draw = new("defeat_logo", "DRAW", Color.White, Color.White);
    static readonly Look defeat = new("defeat_logo", "DEFEAT", Color.FromRgb(0xe3e3e3), Color.FromRgb(0x878787));
    static readonly (Color Top, Color Bottom) won = (Color.FromRgb(0xfdd17e), Color.FromRgb(0xffb147));
    static readonly (Color Top, Color Bottom) lost = (Color.FromRgb(0xff7b74), Color.FromRgb(0xfd5f5a));
    static readonly (Color Top, Color Bottom) limit = (Color.FromRgb(0xf0a8a4), Color.FromRgb(0xdd8682));

    public EventTrigger btnClose = null!;
    public Sprite spriteRC0 = null!, spriteRC1 = null!, spriteRB = null!;
    public Label labelResult = null!, labelContinue = null!;
    public RewardItem itemGold = null!, itemChest = null!, itemCup = null!;
    public Sprite spriteChest = null!, spriteArena = null!, spriteMvp = null!, spriteGold = null!;
    bool canClose;

    public void Show(RefreshInfoRes result, GameCore.Spoils spoils, Action closed)
    {
        var look = result.win switch { 1 => victory, 0 => defeat, _ => draw };
        spriteRB.SpriteName = look.Logo;
        labelResult.SetText(look.Word);
        (labelResult.Color, labelResult.OutlineColor) = (look.Color, look.Outline);
        (spriteRC0.Color, spriteRC1.Color) = (look.Color.Fade(0.3f), look.Color.Fade(0.4f));
        var isWon = look == victory;
        ShowGold(spoils.Gold, isWon);
        ShowChest(result, spoils, isWon);
        ShowTrophies(result.rank, look);
        itemCup.Transform.Parent!.Object.Get<Layout>()?.Reposition();
        labelResult.Transform.Parent!.Object.Active = false;
        labelContinue.Text = "";
        btnClose.onPress.Add(() =>
        {
            if (!canClose) return;
            canClose = false;
            closed();
            Object.Destroy();
        });
        Run(Unwrap(isWon));
    }

    void ShowGold(int gold, bool isWon)
    {
        itemGold.Object.Active = gold != 0;
        if (gold >= 0)
        {
            itemGold.Show("x" + Digits(gold), isWon ? "reward_win_bg" : "reward_lose_bg", won);
            return;
        }
        itemGold.ShowLimit("Reward limit reached", "reward_limit_bg", limit);
        spriteGold.SpriteName = "s_gold_not";
    }

    void ShowChest(RefreshInfoRes result, GameCore.Spoils spoils, bool isWon)
    {
        itemChest.Object.Active = isWon && (spoils.AreSlotsFull || spoils.Chest != null);
        spriteArena.Object.Active = spriteMvp.Object.Active = false;
        if (spoils.Chest is not { } chest)
        {
            itemChest.ShowLimit("Chest slots full", "reward_limit_bg", limit);
            spriteChest.SpriteName = "s_chest_not";
            return;
        }
        itemChest.Show("x1", "reward_win_bg", won);
        spriteChest.SpriteName = ChestImg(chest.quality);
        ShowFestival(spriteChest.Transform, chest.festival, ChestImg(chest.quality));
        SetChestArenaImg(spriteArena.Transform, chest.arena, chest.quality);
        spriteMvp.Object.Active = result.mvp;
        if (TextTool.Instance.IsChinese()) spriteMvp.SpriteName = "chest_mvp_zh";
    }

    void ShowTrophies(int change, Look look)
    {
        News.Bars.scoreChangeByBattle = change;
        var text = change > 0 || change == 0 && look == victory ? "+" + Digits(change) : Digits(change);
        itemCup.Show(text, look == victory ? "reward_win_bg" : "reward_lose_bg", change < 0 ? lost : won);
        if (look == draw || look == defeat && change == 0) itemCup.Tint(Color.White);
    }

    IEnumerator<Wait> Unwrap(bool isWon)
    {
        yield return Wait.Seconds(0.1f);
        var banner = labelResult.Transform.Parent!;
        (banner.Object.Active, banner.LocalScale) = (true, new(1.4f));
        TweenScale.Begin(banner.Object, 0.25f, Vector3.One, Easing.EaseIn);
        AudioTools.Instance.PlaySE(isWon ? "RewardWin" : "RewardLose");
        yield return Wait.Seconds(1);
        foreach (var item in new[] { itemCup, itemChest, itemGold })
        {
            if (!item.Object.Active) continue;
            AudioTools.Instance.PlaySE("ChestOpenCards");
            TweenScale.Begin(item.Object, 0.5f, Vector3.One, Easing.BounceIn);
            yield return Wait.Seconds(0.3f);
        }
        canClose = true;
        labelContinue.SetText("Click on the screen to continue");
    }
}

/// <summary>One kind of reward. It waits, too small to see, until it pops up.</summary>
public sealed class RewardItem : Component
{
    public Sprite spriteBg = null!;
    public Label labelNum = null!;

    protected override void Wake() => Transform.LocalScale = Vector3.Zero;

    public void Show(string text, string background, (Color Top, Color Bottom) colors)
    {
        labelNum.Text = text;
        Paint(background, colors);
    }

    /// <summary>In place of a reward: why there is none.</summary>
    public void ShowLimit(string key, string background, (Color Top, Color Bottom) colors)
    {
        labelNum.SetText(key);
        labelNum.FontSize = 32;
        Paint(background, colors);
    }

    void Paint(string background, (Color Top, Color Bottom) colors)
    {
        spriteBg.SpriteName = background;
        (labelNum.GradientTop, labelNum.GradientBottom) = colors;
    }

    public void Tint(Color color) => (labelNum.GradientTop, labelNum.GradientBottom) = (color, color);
}
