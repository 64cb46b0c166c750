using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Shop;

// The card that comes out of the chest, and all of them at the end.
public sealed partial class OpenChestPop
{
    /// <summary>Up to so many stand in one line, in the middle.</summary>
    const int OneLine = 4, MostInTwoLines = 8;

    IEnumerator<Wait> ShowMoney(OpenInfo info)
    {
        var isGold = info.index == OpenInfo.Gold;
        itemGold.Show(info);
        tableGold.Object.Active = false;
        tableGold.Transform.Child<Label>("LabelDesc").SetText(isGold ? "Your Gold:" : "Your Diamond:");
        tableGold.Transform.Child<Sprite>("SpriteIcon").SpriteName = GemOrGoldIcon(isGold ? 4 : 3);
        yield return Wait.Until(Run(ComeOut("ChestOpenCards", null)));
        tableGold.Object.Active = true;
        yield return Wait.Until(Run(CountUp(info.count, gained =>
        {
            tableGold.Transform.Child<Label>("LabelGold").Text = AutoAddComma(info.begin + gained);
            tableGold.Reposition();
        })));
    }

    IEnumerator<Wait> ShowPart(OpenInfo info)
    {
        var (ship, part) = (info.Ship, info.Part);
        itemProp.Show(info);
        spriteNew.Active = ShipPropIsNew(ship, part, info.count);
        ShowUpgradeStatus(itemProp.Transform, ship, part, true, info.begin);
        var canEnhance = ShipLv(ship) > 0 && ShipUpgrade(ship, part) == 1 && !Owner.dock.ships[ship].active[part];
        yield return Wait.Until(Run(ComeOut(canEnhance ? "PartLevelUp" : e_list[ShipQuality(ship)], itemQuality.GetChild(ShipQuality(ship)).Object)));
        // What the ship has no more use for has turned to gold.
        yield return Wait.Until(Run(CountUp(ShipPropNum(ship, part) - info.begin, gained => ShowUpgradeStatus(itemProp.Transform, ship, part, true, info.begin + gained))));
        if (!stop && ShipPropReachLimit(ship, part, true)) ShowLabelWarn("Reach limit");
    }

    /// <summary>Light bursts out of the chest, then the card shoots up from it.</summary>
    IEnumerator<Wait> ComeOut(string sound, SceneObject? light)
    {
        showParticle.Active = true;
        AudioTools.Instance.PlayOE(sound);
        count--;
        ShowCount();
        yield return Pause(BurstTime);
        showParticle.Active = false;
        if (count == 0) chestParticle.Active = false;
        if (light != null) light.Active = true;
        var card = spriteFrame.Object;
        if (!stop)
        {
            card.Transform.LocalPosition = chestModel.LocalPosition;
            TweenPosition.Begin(card, CardTime, cardPlace, Easing.EaseOut);
            TweenScale.Begin(card, CardTime, Vector3.One, Easing.BounceIn);
            yield return Pause(CardTime);
            card.Get<TweenPosition>()?.Destroy();
            card.Get<TweenScale>()?.Destroy();
        }
        (card.Transform.LocalPosition, card.Transform.LocalScale) = (cardPlace, Vector3.One);
    }

    /// <summary>Counts the gain alone: above sixteen million the sum would stand still between two frames.</summary>
    IEnumerator<Wait> CountUp(int gain, Action<int> show)
    {
        var (at, speed) = (0f, 0f);
        show(0);
        while (!stop && (int)MathF.Ceiling(at) < gain)
        {
            yield return Wait.NextFrame;
            at = MathSP.SmoothDamp(at, gain, ref speed, 0.3f, Clock.Delta);
            show(Math.Min(gain, (int)MathF.Ceiling(at)));
        }
        show(Math.Max(0, gain));
    }

    IEnumerator<Wait> ShowAll()
    {
        var grid = itemGet.Child<Grid>("GridGet");
        grid.MaxPerLine = s_count <= MostInTwoLines ? OneLine : (s_count + 1) / 2;
        // A very full chest still fits the screen.
        grid.Transform.LocalScale = new(Math.Min(1, 5.8f / grid.MaxPerLine));
        if (s_count <= OneLine) grid.Transform.LocalPosition = Vector3.Zero;
        itemGet.Object.Active = true;
        itemGet.Child<Label>("LabelGet").SetText("You Got:");
        AudioTools.Instance.PlayOE("openchestfinish");
        foreach (var info in openInfos)
        {
            var card = masterControl!.Create(info.IsMoney ? "ItemOpenGG" : "ItemOpenGP", grid.Transform)!;
            card.Get<OpenCard>()!.Show(info);
            card.Active = false;
        }
        grid.Reposition();
        foreach (var card in grid.Transform.Children)
        {
            card.Object.Active = true;
            card.LocalScale = new(1.25f);
            TweenScale.Begin(card.Object, 0.2f, Vector3.One, Easing.EaseOut);
            yield return Wait.NextFrame;
        }
        yield return Wait.NextFrame;
    }
}
