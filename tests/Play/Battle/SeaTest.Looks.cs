using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.World;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Sim;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What is seen, read and heard in a battle.</summary>
public abstract partial class SeaTest
{
    /// <summary>The table of who has done what, while it is open.</summary>
    protected ScoreTotalPop Table => Game.Stage.FindAny<ScoreTotalPop>()!;

    /// <summary>A captain's row in it.</summary>
    private protected ScoreRow Row(Seat of) => Table.Object.AllBelow<ScoreRow>().Find(row => row.Data?.GetId() == of.Id)!;

    /// <summary>What the captain reads when he presses a weapon's button; empty if it does its work.</summary>
    protected string Refusal(Key trigger)
    {
        var before = Hud.killPanel.msgHint.Object.IsActive;
        Game.Stage.Keyboard.Press(trigger);
        var heard = Sounds(0.2f);
        Game.Stage.Keyboard.Release(trigger);
        Game.Play(0.2f);
        var why = Hud.killPanel.msgHint is { Object.IsActive: true, Alpha: > 0 } hint ? hint.keyText : "";
        // It is heard, too, save what he reads while the guns go on.
        if (!before && why is not ("" or "Target is Out of turrets' range")) Assert.Contains("TouchWarn", heard);
        return why;
    }

    /// <summary>At whom the captain aims, by the arrows between the ships and their plates.</summary>
    protected static IEnumerable<string> Aimed() => Battle.remoteWorld!.ships
        .Where(static ship => Seen(ship).shipUI is { pointer.Object.IsActive: true }).Select(static ship => ship.property.nickName);

    /// <summary>A ship as the screen shows her.</summary>
    private protected static ViewShipObj Seen(Seat seat) => Seen(Battle.remoteWorld!.GetShipById(seat.Id)!);
    protected static ViewShipObj Seen(PhysicsShipObj ship) => (ViewShipObj)ship.viewObj!;

    /// <summary>Flames are seen on her.</summary>
    private protected static bool Burns(ViewShipObj ship) => ship.shipTrans.Object.Get<ShipBurnEmitSys>()!.pSysFire!.IsPlaying;

    private protected static float Soot(ViewShipObj ship) => ship.shipTrans.Object.Get<Model>()!.Soot;

    /// <summary>What was made of a template, and is there now.</summary>
    protected IEnumerable<Transform> Clones(string template) =>
        Game.Stage.Roots.Where(it => it.IsActive && it.Name == template + "(Clone)").Select(static it => it.Transform);

    /// <summary>Where they are.</summary>
    protected List<Vector2> Seen(string template) => [.. Clones(template).Select(static it => FromAbove(it.Position))];

    /// <summary>A place or a way in the scene, as it is on the map.</summary>
    protected static Vector2 FromAbove(Vector3 place) => new(place.X, place.Z);

    /// <summary>Where shells and torpedoes burst.</summary>
    protected IEnumerable<Vector2> Bursts() =>
        new[] { "Explosion_1", "Explosion_3", "paodan_inwater_big", "paodan_inwater_huge" }.SelectMany(Seen);

    /// <summary>All that flies, runs or bursts. Crates come and go.</summary>
    protected List<string> Things() =>
        [.. Game.Stage.Roots.Where(static it => it.IsActive && it.Name != "Armor(Clone)").Select(static it => it.Name).Order()];

    /// <summary>Nothing stays in the air or on the water.</summary>
    protected void IsLeftAsBefore(List<string> things)
    {
        Game.PlayUntil(() => Things().SequenceEqual(things), 40);
        Assert.Equal(things, Things());
    }

    /// <summary>All that sounds without end, music too.</summary>
    protected IEnumerable<string> Loops() => Playing().Where(static sound => sound.Loop).Select(static sound => sound.Clip!.Name).Order();

    /// <summary>Plays on, and answers what sounds meanwhile.</summary>
    protected HashSet<string> Sounds(float seconds)
    {
        var heard = new HashSet<string>();
        Game.PlayUntil(() =>
        {
            heard.UnionWith(Heard());
            return false;
        }, seconds);
        return heard;
    }

    /// <summary>All that sounds now.</summary>
    protected IEnumerable<string> Heard() => Playing().Select(static sound => sound.Clip!.Name);

    /// <summary>What is hidden is silent.</summary>
    IEnumerable<SoundSource> Playing() =>
        Game.Stage.Roots.SelectMany(static root => root.AllBelow<SoundSource>(hiddenToo: false)).Where(static sound => sound.IsPlaying);
}
