using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.World;

/// <summary>Shows a ship off: it lies on the sea where this object stands, and the camera that goes round it takes its measure.</summary>
public sealed class ShowcaseShip : Component
{
    const float ArrivalTime = 0.4f;

    public CameraRotateAround around = null!;
    ShipBody? ship;
    float length;
    double arrival;
    bool comesIn;

    /// <param name="comesIn">From astern, behind its own bow wave.</param>
    public void Show(int index, string region, bool comesIn = false)
    {
        Transform.DestroyChildren();
        var table = ShipDB.pros[index];
        ship = ShipBody.Build(table, true, Transform);
        ship.ShowSide(true);
        ship.ShowFlag(region);
        (around.Size, around.ShipId, length) = (new(table.length, table.width), index, table.length);
        (this.comesIn, arrival) = (comesIn, Clock.Time + (comesIn ? ArrivalTime : 0));
        Step();
    }

    protected override void Step()
    {
        // Flat tabs show no sea.
        if (ship == null || around.targetCam is { IsRunning: false }) return;
        var left = Math.Max(0, (float)(arrival - Clock.Time) / ArrivalTime);
        ship.Lie(Transform.Position - Transform.Forward * (left * left * length), Transform.EulerAngles);
        if (comesIn) ship.SetEmit(left > 0, 1);
    }
}
