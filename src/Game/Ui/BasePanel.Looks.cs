using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui;

// Colours and looks that screens share.
public abstract partial class BasePanel
{
    public static readonly Color DISABLE_GRAY_COLOR = new(152 / 255f, 152 / 255f, 152 / 255f);
    public static readonly Color ENABLED_COLOR = Color.White;
    public static readonly Color MENU_PRESS_COLOR = Color.White;
    public static readonly Color MENU_NORMAL_COLOR = new(200 / 255f, 200 / 255f, 200 / 255f);
    public static readonly string[] ARENA_LEVELS = [" I", " II", " III"];

    /// <summary>Greys a widget with all below it; marks and warnings keep their colours.</summary>
    public static void DisableSprite(Transform tf, bool closeGradient) => Grey(tf, true, closeGradient);
    public static void RestoreSprite(Transform tf, bool openGradient) => Grey(tf, false, openGradient);

    static void Grey(Transform tf, bool grey, bool switchGradient)
    {
        if (tf.Name is "SpriteMark" or "ShowWarn") return;
        if (tf.Object.Get<Sprite>() is { } sprite) sprite.Grey = grey;
        if (tf.Object.Get<Label>() is { } label)
        {
            label.Color = grey ? DISABLE_GRAY_COLOR : Color.Palette["foam"];
            if (switchGradient) label.ApplyGradient = !grey;
        }
        foreach (var child in tf.Children) Grey(child, grey, switchGradient);
    }

    protected static readonly Color lockedText = Color.FromRgb(0x9db3bf);

    /// <summary>Gives a button another of the kit's pictures, with letters to match. The slate ones can't be pressed.</summary>
    public static void ShowButton(EventTrigger btn, string picture)
    {
        var isLocked = picture.EndsWith("_d", StringComparison.Ordinal);
        btn.Object.Get<Sprite>()!.SpriteName = picture;
        btn.Object.Get<BoxCollider>()!.Enabled = !isLocked;
        var text = isLocked ? lockedText : Color.Palette[picture is "go_n" or "key_amber_n" ? "rust" : "foam"];
        foreach (var label in btn.Object.AllBelow<Label>()) label.Color = text;
    }

    /// <summary>Turns a button to slate, or back.</summary>
    public static void BtnEnable(EventTrigger btn, bool isEnabled)
    {
        if (btn.Object.Get<BoxCollider>()!.Enabled != isEnabled)
            ShowButton(btn, btn.Object.Get<Sprite>()!.SpriteName[..^1] + (isEnabled ? 'n' : 'd'));
    }

    /// <summary>How far the player is in the season's pass: its level, and the kills towards the next one.</summary>
    protected static void ShowPassLevel(Transform itemLevel)
    {
        var (pass, levels) = (Owner.passport, PassDB.passRewards.Count);
        var isComplete = pass.passport_level >= levels - 1;
        itemLevel.Child<Label>("LabelLevel").Text = Digits(Math.Min(levels, pass.passport_level + 1));
        itemLevel.Child<Sprite>("SpritePF").FillAmount = isComplete ? 1 : (float)pass.level_progress / pass.kills_per_level;
        var progress = itemLevel.Child<Label>("LabelProgress");
        if (isComplete) progress.SetText("COMPLETE");
        else progress.Text = $"{Digits(pass.level_progress)}/{Digits(pass.kills_per_level)}";
    }

    /// <summary>A clan's name above a player's; without a clan the player's name moves up into its place.</summary>
    public static void ShowNC(Transform l_legion, Transform l_name, string legion, bool isEmpty)
    {
        if (l_legion.Object.Get<Label>() is { } label) label.Text = isEmpty ? "" : legion;
        l_name.LocalPosition = isEmpty ? Vector3.Zero : new(0, 20, 0);
    }

    /// <summary>Both clans of a challenge; the own one is always on the left.</summary>
    /// <returns>Whether the own clan has asked for it.</returns>
    protected static bool ShowDuel(Transform ally, Transform enemy, ChallengeInfo duel)
    {
        var asked = duel.sourceId == Owner.clan;
        ShowClan(asked ? ally : enemy, duel.sourceRegion, duel.sourceName);
        ShowClan(asked ? enemy : ally, duel.targetRegion, duel.targetName);
        return asked;

        static void ShowClan(Transform team, string region, string name)
        {
            team.Child<Sprite>("SpriteFlag").SpriteName = GameConfig.FlagUIFilter("Flag", region);
            team.Child<Label>("LabelTeamName").Text = TextTool.Instance.Filter(name, out _);
        }
    }

    /// <summary>How a challenge has ended for the own clan, once it has.</summary>
    /// <param name="winner">1 for the clan that asked, 2 for the other.</param>
    protected static void ShowOutcome(Transform itemResult, bool isOver, int winner, bool asked)
    {
        var isWon = winner == (asked ? 1 : 2);
        itemResult.Object.Active = isOver;
        itemResult.Child<Label>("LabelWin").SetText(isWon ? "VICTORY" : "");
        itemResult.Child<Label>("LabelDefeat").SetText(isWon ? "" : winner is 1 or 2 ? "DEFEAT" : "DRAW");
    }

    /// <summary>A short warning over all screens of the lobby, which fades by itself.</summary>
    public void ShowLabelWarn(string warn, params object[] obj)
    {
        if (masterControl.IsAlive()) TextTool.Instance.ShowWarnTip(masterControl.Transform, warn, obj);
    }
}
