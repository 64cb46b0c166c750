/*
 * Builds an airport in one go from the ship table and models: ground, runway, guns and sign, all
 * under one ground transform that stands where the simulation has the airport. The methods later
 * touch only the sign, and do nothing when none could be made.
 */
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>An airport in the scene: an island of concrete with its runway, guns all round, and a sign above.</summary>
public sealed class ViewAirport : IAirportView
{
    const int AirGuns = 6;
    /// <summary>How high its ground lies over the water, and how far out the guns stand.</summary>
    public const float Height = 1.5f, GunsOut = 30.5f;

    readonly AirportUI? airportUI;

    public Runway runway { get; }
    public IReadOnlyList<Vector3> aaGunPoses { get; }

    public ViewAirport(AirportObj airport, bool isFriend, ShipUIMag? plates)
    {
        var (table, color) = (ShipDB.GetBaseProById(ShipDB.Airport)!, SideColors.Of(isFriend));
        var ground = new SceneObject("Airport_" + airport.team).Transform;
        // The simulation's flat x and y become x and z in the scene.
        ground.Position = new(airport.GetPos().X, 0, airport.GetPos().Y);
        var look = ShipModels.Of(table);
        Show(ground.Object, look.Hull, look.Simple);
        runway = new(table, ground, color);
        var guns = new Transform[AirGuns];
        for (var i = 0; i < AirGuns; i++)
        {
            guns[i] = new SceneObject("AAGun" + i, ground).Transform;
            // The half step puts the guns at 30, 90, 150, 210, 270 and 330 degrees. The angle must
            // be set before the position, which is taken along the gun's own forward; that serves
            // as a local offset because the ground is not turned.
            guns[i].LocalEulerAngles = new(0, 360f / AirGuns * (i + 0.5f), 0);
            guns[i].LocalPosition = guns[i].Forward * GunsOut + new Vector3(0, Height, 0);
            if (look.Guns.TryGetValue(ShipDB.GUN_ANTIAIR, out var gun)) Show(guns[i].Object, gun.Mesh, gun.Simple);
        }
        // World positions, read once after the ground is in place; moving the ground later would
        // not change them. A gun without a model still has its place here.
        aaGunPoses = [.. guns.Select(static gun => gun.Position)];
        airportUI = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "airportUI", ground)?.Get<AirportUI>();
        if (airportUI == null) return;
        airportUI.SetIconColor(isFriend ? ShipUI.friendLife0 : color);
        plates?.AddWorldUI(ground, airportUI);

        void Show(SceneObject it, Mesh mesh, Mesh simple)
        {
            var model = it.Add<Model>();
            (model.Mesh, model.Simple, model.SideColor) = (mesh, simple, color);
        }
    }

    public void SetUIFront(bool front) => airportUI?.SetUIFront(front);
    public void Hide() { if (airportUI != null) airportUI.isShow = false; }
}
