/*
 * Gives tests of the battle modes a common stock: a table of what each side is told on each map,
 * and checks that the captain can tell friend from foe. KnowsFriendFromFoe is the way in. It pairs
 * the ships of the client's world with their marks on the small map, checks each ship and each
 * mark, and ends with the goals. Places on the map are measured from the own ship's mark, which is
 * therefore found first and handed down through the checks. A battle with its screen has to be
 * running before any of them is called.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What a battle is about, as the captains of either side are told it and find it on their screens.</summary>
public abstract class StoryTest : SeaTest
{
    /// <param name="Aim">How his side wins.</param>
    /// <param name="Task">The same in a word.</param>
    /// <param name="Lesson">What the officer says in the first battle of it, and never again.</param>
    /// <param name="Gunner">Who sinks his ship there besides captains.</param>
    protected sealed record Story(string Aim, string Task, string Lesson, string? Gunner = null);

    /// <summary>A new mode has a row for each side.</summary>
    protected static Story Told(int map, TEAM_TYPE side) => (map, side) switch
    {
        (CaptureMap, TEAM_TYPE.TEAM_1) => new(FontDB.CapturePointMode, "", ""),
        (CaptureMap, TEAM_TYPE.TEAM_2) => new(FontDB.CapturePointMode, "", ""),
        (DeathmatchMap, TEAM_TYPE.TEAM_1) => new(FontDB.TeamdeathMode, "", "Welcome to Deathmatch Mode!|HINT_TEAMDEATH"),
        (DeathmatchMap, TEAM_TYPE.TEAM_2) => new(FontDB.TeamdeathMode, "", "Welcome to Deathmatch Mode!|HINT_TEAMDEATH"),
        (EscortMap, TEAM_TYPE.TEAM_1) => new(FontDB.EscortModeAttack, "ESCORT", "Welcome to Escort Mode!|HINT_ESCORT"),
        (EscortMap, TEAM_TYPE.TEAM_2) => new(FontDB.EscortModeDefence, "STOP", "Welcome to Escort Mode!|HINT_STOP", "Transport ship"),
        (AssaultMap, TEAM_TYPE.TEAM_1) => new(FontDB.AssaultModeAttack, "ATTACK", "Welcome to Assault Mode!|HINT_ATTACK"),
        (AssaultMap, TEAM_TYPE.TEAM_2) => new(FontDB.AssaultModeDefence, "DEFEND", "Welcome to Assault Mode!|HINT_DEFEND"),
        (AirportMap, TEAM_TYPE.TEAM_1) => new(FontDB.AirportMode, "", "Welcome to Airport Mode!|HINT_AIRPORT", "Airport"),
        (AirportMap, TEAM_TYPE.TEAM_2) => new(FontDB.AirportMode, "", "Welcome to Airport Mode!|HINT_AIRPORT", "Airport"),
        _ => throw new ArgumentOutOfRangeException(nameof(map), map, "Nobody is told what it is about"),
    };

    private protected List<Seat> SeatsOf(bool isOurs) => [.. Fight.Seats.Where(seat => IsOurs(seat) == isOurs)];
    /// <summary>
    /// The two sides are numbered 1 and 2, so 3 less the own one is the other: 3 - 1 = 2 and 3 - 2
    /// = 1.
    /// </summary>
    protected TEAM_TYPE TeamOf(bool isOurs) => isOurs ? Own.Team : 3 - Own.Team;
    /// <summary>In which the captain reads a name.</summary>
    private protected Color ColorOf(Seat seat) => seat == Own ? SideColors.Self : SideColors.Of(IsOurs(seat));
    /// <summary>A ship's row in the table.</summary>
    private protected static ShipBasePro Design(Seat seat) => ShipDB.pros[(int)seat.Ship.ship_id];

    /// <summary>What the battle is about, and its sign on the small map.</summary>
    protected List<(Vector2 Place, Sprite Sign)> Goals()
    {
        var map = Hud.battleMap;
        // Only when there is a structure for both sides do the two airport signs count. The one
        // asked for with TEAM_2 goes with airport1, which KnowsTheGoals takes for the own sign of
        // a captain of TEAM_1; a change here has to be made there too.
        if (Fight.Mode.Structure(TEAM_TYPE.TEAM_2) is { } first && Fight.Mode.Structure(TEAM_TYPE.TEAM_1) is { } second)
            return [(first, map.airport1), (second, map.airport2)];
        // Otherwise there is one goal under the sign of the control point. A mode without any
        // gives an empty list, and the loops over it do nothing.
        return Fight.Mode.Objective(Own.Team) is { } goal ? [(goal.At, map.controlPoint)] : [];
    }

    /// <summary>All that the top of the screen says.</summary>
    protected string Panel =>
        string.Join(' ', Hud.topModeTrans.Object.AllBelow<Label>().Where(static label => label.Object.IsActive).Select(static label => label.Text));

    /// <summary>By the ships, the names over them, and the small map.</summary>
    protected void KnowsFriendFromFoe()
    {
        // Ships and marks have nothing in common but their order, so both lists are used just as
        // they come.
        var ships = Battle.remoteWorld!.ships;
        var marks = Hud.battleMap.mapTrans.Children.Where(static it => it.Object.Name.StartsWith("BMShip")).ToList();
        // Zip stops at the end of the shorter list and would silently pass over a ship without a
        // mark, so the counts are compared first.
        Assert.Equal(ships.Count, marks.Count);
        // Were the own ship missing, the index would be -1 and the test would fail here.
        var home = marks[ships.FindIndex(ship => ship.id == Own.Id)];
        foreach (var (ship, mark) in ships.Zip(marks))
        {
            var seat = Fight.SeatOf(ship.id)!;
            KnowsTheShip(seat);
            KnowsTheMark(seat, mark, home);
        }
        KnowsTheGoals(home);
    }

    /// <summary>
    /// Compares a ship and the plate above her with her seat and her row in the table. Name and
    /// colours of the plate are asked of other ships only.
    /// </summary>
    void KnowsTheShip(Seat seat)
    {
        var (ship, plate, design) = (Seen(seat), Seen(seat).shipUI!, Design(seat));
        Assert.Equal((design.name, design.ship_type), (plate.shipName!.keyText, plate.typeLogo!.SpriteName));
        Assert.Equal(BasePanel.ShipLvImage((int)seat.Ship.ship_id, (int)seat.Ship.level), plate.levelIcon!.SpriteName);
        // Two guns on one spot would look like a single one.
        Assert.Distinct(ship.cannon.Select(static gun => gun.trans.LocalPosition));
        // The table of flags gives several meshes for a country, and any of them will do. The own
        // ship's is looked up as one seen from close by.
        Assert.Contains(ship.shipTrans.Find("flagShip")!.Object.Get<Model>()!.Mesh, FlagCloth.Of(seat.User.country, isClose: seat == Own));
        var (hull, color) = (ship.shipTrans.Object.Get<Model>()!, SideColors.Of(IsOurs(seat)));
        // The plain paint, all ones, belongs to the own side. An enemy's hull must have some
        // other.
        Assert.Equal((color, IsOurs(seat)), (hull.SideColor, hull.Paint == Vector3.One));
        if (seat == Own) return;
        Assert.Equal((seat.User.nickname, color), (plate.nameLabel!.Text, plate.nameLabel.Color));
        Assert.Equal((color, color), (plate.typeLogo.Color, plate.lifeBar.lifeBar.GradientBottom));
    }

    /// <summary>
    /// The sign and its colour are checked on every mark, the place and the heading only on one
    /// that is showing.
    /// </summary>
    void KnowsTheMark(Seat seat, Transform mark, Transform home)
    {
        var sprite = mark.Object.Get<Sprite>()!;
        Assert.Equal(Design(seat).ship_type, sprite.SpriteName);
        Assert.Equal(seat == Own ? Color.White : SideColors.Of(IsOurs(seat)), sprite.Color);
        if (!mark.Object.IsActive) return;
        // A mark points with its right side to where the bow points. For a captain of TEAM_2 the
        // map is turned round, so a bow at (0, 1) should show as (0, -1).
        Assert.InRange(Vector2.Distance(seat.Body.box2d.bodyForward * Upwards, mark.Right.AsVector2()), 0, 0.3f);
        // The own mark is where measuring starts. Its way would have no length and so no direction
        // to compare.
        if (seat != Own) LiesThere(seat.Body.GetPos(), mark, home);
    }

    void KnowsTheGoals(Transform home)
    {
        // The sign's alpha is compared with a number of objects: none asks for 0, hidden, and one
        // for 1, fully shown.
        Assert.Equal(Fight.World.airportModeObjs.Count, Hud.battleMap.airport1.Alpha);
        foreach (var (place, sign) in Goals())
        {
            Assert.Equal(1, sign.Alpha);
            LiesThere(place, sign.Transform, home);
            // The control point belongs to no side, so neither a colour nor a tower is asked of
            // it.
            if (sign == Hud.battleMap.controlPoint) continue;
            // For TEAM_1 airport1 is his own and airport2 the enemy's; for TEAM_2 both comparisons
            // turn and it is the other way round.
            var isOurs = (sign == Hud.battleMap.airport1) == (Own.Team == TEAM_TYPE.TEAM_1);
            var towers = Game.Stage.Roots.SelectMany(static root => root.AllBelow<AirportUI>());
            // Nothing ties a tower to a sign, so the one nearest to the place on the water is
            // taken.
            var tower = towers.MinBy(it => Vector2.Distance(place, FromAbove(it.Transform.Parent!.Position)))!;
            // The sign on the map has to bear exactly the own colour, while the tower's icon need
            // only differ from the enemy's.
            Assert.Equal((isOurs, isOurs), (sign.Color == SideColors.Own, tower.icon.Color != SideColors.Enemy));
        }
    }

    /// <summary>On the small map the own harbour lies below.</summary>
    protected int Upwards => Own.Team == TEAM_TYPE.TEAM_1 ? 1 : -1;

    /// <param name="home">The mark of the own ship, from which the way to another is measured.</param>
    void LiesThere(Vector2 place, Transform mark, Transform home)
    {
        // Direction and distance are checked apart. A goal 200 away on water 1000 wide must have
        // its sign a fifth of the picture's width from the own mark, give or take 0.02. The
        // picture's width is taken with its scale, as the marks' places are measured on the scaled
        // screen.
        var picture = Hud.battleMap.mapTex;
        var (sea, way) = (place - Own.Body.GetPos(), (mark.Position - home.Position).AsVector2());
        // 0.1 between two directions of length 1 is just under 6 degrees. The place must not be
        // that of the own ship, which would give no direction.
        Assert.InRange(Vector2.Distance(Vector2.Normalize(sea * Upwards), Vector2.Normalize(way)), 0, 0.1f);
        Assert.Equal(sea.Length() / Battle.map.minimapSize[2], way.Length() / (picture.Width * picture.Transform.WorldScale.X), 0.02f);
    }
}
