using Tessarn.Game.Battle.World.Models;

namespace Tessarn.Game.Battle.World;

/// <summary>An aircraft that has its place on a deck.</summary>
public sealed class FighterSlot(int fighterId, Fighter? model)
{
    public readonly int fighterId = fighterId;
    public readonly Fighter? model = model;
    /// <summary>Parked, and ready to start.</summary>
    public bool isWait = true;
}

/// <summary>The deck of a carrier or an airport: two lines of aircraft that start in turn and move up as those ahead leave.</summary>
public sealed class AirCraftFighterControl
{
    const int Lines = 2;

    /// <summary>The even ones are the left line, the odd ones the right; the first of each is the next to start.</summary>
    readonly List<FighterSlot> fighterSlots = [];
    readonly Transform aircraftTrans;
    readonly List<Vector3> slotPos;
    bool leftLine = true;

    public AirCraftFighterControl(List<Vector3> places, Transform aircraft, Func<Fighter?> make)
    {
        (slotPos, aircraftTrans) = (places, aircraft);
        for (var i = 0; i < places.Count; i++) fighterSlots.Add(new(i, make()));
        Reset();
    }

    /// <summary>Takes the next aircraft from the deck; null while none is ready.</summary>
    public FighterSlot? GetReadyFighter()
    {
        var front = leftLine ? 0 : 1;
        if (!IsReady(front)) front = 1 - front;
        if (!IsReady(front)) return null;
        leftLine = front != 0;
        var taken = fighterSlots[front];
        taken.isWait = false;
        var last = front;
        for (; last + Lines < fighterSlots.Count; last += Lines) fighterSlots[last] = fighterSlots[last + Lines];
        fighterSlots[last] = taken;
        return taken;

        bool IsReady(int line) => line < fighterSlots.Count && fighterSlots[line].isWait;
    }

    /// <summary>Where an aircraft lands: its line has moved up since it left.</summary>
    public Vector3 GetFighterLandPos(FighterSlot slot) => slotPos[fighterSlots.IndexOf(slot)];

    public void UpdateFighter(float elapsed)
    {
        var way = GameConfig.AirCraftFighterMoveSpeed * elapsed;
        for (var i = 0; i < fighterSlots.Count; i++)
        {
            if (fighterSlots[i] is not { isWait: true, model: { } model }) continue;
            var to = slotPos[i] - model.Transform.LocalPosition;
            model.Transform.LocalPosition = to.Length() <= way ? slotPos[i] : model.Transform.LocalPosition + Vector3.Normalize(to) * way;
        }
    }

    /// <summary>An aircraft is back, or has been given up: it stands in its place again.</summary>
    public void Park(FighterSlot slot)
    {
        slot.isWait = true;
        if (slot.model.OrNull() is not { } model) return;
        model.Object.Active = true;
        model.Transform.SetParent(aircraftTrans, false);
        (model.Transform.LocalPosition, model.Transform.LocalRotation) = (GetFighterLandPos(slot), Quaternion.Identity);
        model.Rest();
        model.ShowMark(false);
    }

    public void Reset() => fighterSlots.ForEach(Park);
}

/// <summary>Where aircraft start and land.</summary>
public sealed class Runway
{
    /// <summary>Which aircraft fly from here.</summary>
    public readonly int planeID;
    readonly Color side;
    /// <summary>The decks' own space: aircraft that land follow it.</summary>
    public readonly Transform runwayTrans;
    public readonly AirCraftFighterControl aircraftCtrl;

    public Runway(ShipBasePro ship, Transform owner, Color side)
    {
        (planeID, runwayTrans) = (ship.plane_id, new SceneObject("Fighters", owner).Transform);
        this.side = side;
        var places = ship.guns.Where(static gun => gun.type == ShipDB.GUN_PLANE).Select(static gun => gun.gunPos);
        aircraftCtrl = new([.. places], runwayTrans, MakeFighter);
    }

    string Template => "fighter_" + planeID;

    Fighter? MakeFighter() => Painted(ResourceLoader.CreateAndInitObject(SpawnPool.Folder + Template, runwayTrans));

    /// <summary>An aircraft for a single flight.</summary>
    public Fighter? Borrow() => Painted(PrefabManager.instance?.Create(Template, null));

    Fighter? Painted(SceneObject? made)
    {
        var fighter = made?.Get<Fighter>();
        fighter?.ShowSide(side);
        return fighter;
    }

    public SceneObject? BorrowFalling() => PrefabManager.instance?.Create("fighter_fall_" + planeID, null);
}
