using System.Globalization;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Hud;

/// <summary>What the own ship has just done: points dealt by each kind of weapon, aircraft shot down, ships sunk.</summary>
public sealed class KillPanel : Component
{
    const float hitRise = 1, hitStay = 2, killChangeTime = 2, killDelay = 1, BannerTime = 3;
    const float killTextLength = 535;

    public SceneObject hitGo = null!, mghitGo = null!, tphitGo = null!, fthitGo = null!, plhitGo = null!, dbhitGo = null!;
    public SceneObject killGo = null!, allKillGo = null!;
    public Grid gridHit = null!;
    public Sprite killIcon = null!;
    public Label killName = null!, rateLabel = null!, rewardLabel = null!, msgHint = null!, allKillLabel = null!;
    readonly RollingNumber reward = new(killChangeTime, killDelay);
    /// <summary>Points by what dealt them. A weapon without a line of its own counts as a main gun.</summary>
    Dictionary<GUN_TYPE, Counter> hits = null!;
    /// <summary>Aircraft that the own ship has shot down.</summary>
    Counter planes = null!;
    Counter[] counters = [];

    /// <summary>One line of the list: it shows while its number rolls up and a little longer.</summary>
    sealed class Counter(SceneObject item, string prefix = "")
    {
        readonly Label label = item.GetBelow<Label>()!;
        public readonly RollingNumber Number = new(hitRise, hitStay);

        public SceneObject Item => item;
        public void Write() => label.Text = prefix + Number.Current.ToString("N0", CultureInfo.InvariantCulture);
    }

    protected override void Wake()
    {
        hits = new()
        {
            [GUN_TYPE.GUN_HE_CANNON] = new(hitGo),
            [GUN_TYPE.GUN_SUB_GUN] = new(mghitGo),
            [GUN_TYPE.GUN_TORPEDO] = new(tphitGo),
            [GUN_TYPE.GUN_PLANE] = new(fthitGo),
            [GUN_TYPE.GUN_DEPTH_BOMB] = new(dbhitGo),
        };
        planes = new(plhitGo, "X");
        counters = [.. hits.Values, planes];
        ResetHit();
        killGo.Active = allKillGo.Active = msgHint.Object.Active = false;
    }

    public void ShowHit(GUN_TYPE weapon, int points) => Count(hits.GetValueOrDefault(weapon, hits[GUN_TYPE.GUN_HE_CANNON]), points);
    public void ShowPLHit(int hit) => Count(planes, hit);

    void Count(Counter counter, int points)
    {
        counter.Number.Raise(points);
        counter.Write();
        counter.Item.Active = true;
        gridHit.Reposition();
    }

    public void ShowKill(string nickName, int rate, int restored)
    {
        killGo.Active = true;
        rateLabel.Text = rate > 0 ? BasePanel.Digits(rate) : "";
        (killName.Fit, killName.Text) = (LabelFit.Grow, nickName);
        if (killName.Width > killTextLength) (killName.Fit, killName.Width) = (LabelFit.Shrink, killTextLength);
        reward.Raise(restored);
        WriteReward();
        TweenAlpha.Begin(rewardLabel.Object, 0.5f, 1, Easing.EaseOut);
        TweenAlpha.Begin(killIcon.Object, 0, 1);
    }

    void WriteReward()
    {
        if (reward.Current > 0) rewardLabel.SetText("LifeRecover {0}", reward.Current);
        else rewardLabel.Text = "";
    }

    public void ShowMsgHint(string msg)
    {
        msgHint.Object.Active = true;
        msgHint.SetText(msg);
        msgHint.Alpha = 1;
        var fade = TweenAlpha.Begin(msgHint.Object, 1, 0, Easing.EaseIn);
        (fade.Delay, fade.OnFinished) = (1, () => msgHint.Object.Active = false);
    }

    public void ShowAllKill(string killMsg)
    {
        if (allKillGo.Active) return;
        allKillGo.Active = true;
        allKillLabel.SetText(killMsg);
        After(BannerTime, () => allKillGo.Active = false);
    }

    public void ResetHit()
    {
        foreach (var counter in counters) Hide(counter);
        gridHit.Reposition();
    }

    static void Hide(Counter counter)
    {
        counter.Number.Clear();
        counter.Item.Active = false;
    }

    public void ResetKill()
    {
        reward.Clear();
        killIcon.Alpha = rewardLabel.Alpha = 0;
        killGo.Active = false;
    }

    protected override void Step()
    {
        foreach (var counter in counters)
        {
            if (!counter.Number.IsRunning) continue;
            if (counter.Number.Roll(Clock.Delta))
            {
                counter.Write();
                continue;
            }
            Hide(counter);
            gridHit.Reposition();
        }
        if (!reward.IsRunning) return;
        if (reward.Roll(Clock.Delta))
        {
            WriteReward();
            return;
        }
        reward.Clear();
        TweenAlpha.Begin(killIcon.Object, 0.5f, 0, Easing.EaseIn).OnFinished = () => killGo.Active = false;
        TweenAlpha.Begin(rewardLabel.Object, 0.5f, 0);
    }
}

/// <summary>A whole number that runs up to its goal, then stays a while. What is added on the way starts the time anew.</summary>
public sealed class RollingNumber(float rise, float stay)
{
    /// <summary>Small numbers don't take their time.</summary>
    const int Slowest = 30;
    float count;
    int from, target;

    public int Current { get; private set; }
    public bool IsRunning { get; private set; }

    public void Raise(int by)
    {
        target += by;
        (count, from, IsRunning) = (0, Current, true);
    }

    /// <summary>False once its time is over.</summary>
    public bool Roll(float dt)
    {
        count += dt;
        if (count >= rise + stay) return false;
        Current = count < rise ? Math.Clamp(from + (int)(count * MathF.Max((target - from) / rise, Slowest)), 0, target) : target;
        return true;
    }

    public void Clear() => (target, Current, count, IsRunning) = (0, 0, 0, false);
}
