namespace Tessarn.Game.Ui;

/// <summary>The hand of the small clocks: a quarter further each second.</summary>
public sealed class ClockHand : Component
{
    protected override void Wake() => Run(Turn());

    IEnumerator<Wait> Turn()
    {
        for (; ; )
        {
            yield return Wait.Seconds(1);
            Transform.LocalEulerAngles -= new Vector3(0, 0, 90);
        }
    }
}
