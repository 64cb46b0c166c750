using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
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

    /// <summary>What the battle is about, and its sign on the small map.</summary>
    protected List<(Vector2 Place, Sprite Sign)> Goals() =>
        Fight.Mode.Structure(TEAM_TYPE.TEAM_2) is { } first && Fight.Mode.Structure(TEAM_TYPE.TEAM_1) is { } second ? [(first, Hud.battleMap.airport1), (second, Hud.battleMap.airport2)]
        : Fight.Mode.Objective(Own.Team) is { } goal ? [(goal.At, Hud.battleMap.controlPoint)]
        : [];

    /// <summary>All that the top of the screen says.</summary>
    protected string Panel => string.Join(' ', Hud.topModeTrans.Object.AllBelow<Label>().Where(static label => label.Object.IsActive).Select(static label => label.Text));

    /// <summary>By the names over the ships, and on the small map, on which the own harbour lies below.</summary>
    protected void KnowsFriendFromFoe()
    {
        var (ships, own) = (Battle.remoteWorld!.ships, Own);
        var marks = Hud.battleMap.mapTrans.Children.Where(static it => it.Object.Name.StartsWith("BMShip")).ToList();
        Assert.Equal(ships.Count, marks.Count);
        var (home, upwards) = (marks[ships.FindIndex(ship => ship.id == own.Id)].Position, own.Team == TEAM_TYPE.TEAM_1 ? 1 : -1);
        foreach (var (ship, mark) in ships.Zip(marks))
        {
            var (seat, plate) = (Fight.SeatOf(ship.id)!, ((ViewShipObj)ship.viewObj!).shipUI!);
            var row = ShipDB.pros[(int)seat.Ship.ship_id];
            Assert.Equal((row.name, row.ship_type), (plate.shipName!.keyText, mark.Object.Get<Sprite>()!.SpriteName));
            Assert.Equal((row.ship_type, BasePanel.ShipLvImage((int)seat.Ship.ship_id, (int)seat.Ship.level)), (plate.typeLogo!.SpriteName, plate.levelIcon!.SpriteName));
            Assert.Distinct(Seen(seat).cannon.Select(static gun => gun.trans.LocalPosition));
            Assert.Contains(Seen(seat).shipTrans.Find("flagShip")!.Object.Get<Model>()!.Mesh, FlagCloth.Of(seat.User.country, isClose: seat == own));
            var hull = Seen(seat).shipTrans.Object.Get<Model>()!;
            Assert.Equal((SideColors.Of(seat.Team == own.Team), seat.Team == own.Team), (hull.SideColor, hull.Paint == Vector3.One));
            if (mark.Object.IsActive) Assert.InRange(Vector2.Distance(seat.Body.box2d.bodyForward * upwards, mark.Right.AsVector2()), 0, 0.3f);
            if (seat == own)
            {
                Assert.Equal(Color.White, mark.Object.Get<Sprite>()!.Color);
                continue;
            }
            var color = SideColors.Of(seat.Team == own.Team);
            Assert.Equal((seat.User.nickname, color, color), (plate.nameLabel!.Text, plate.nameLabel.Color, mark.Object.Get<Sprite>()!.Color));
            Assert.Equal((color, color), (plate.typeLogo.Color, plate.lifeBar.lifeBar.GradientBottom));
            if (mark.Object.IsActive) LiesThere(seat.Body.GetPos(), mark);
        }
        Assert.Equal(Fight.World.airportModeObjs.Count, Hud.battleMap.airport1.Alpha);
        foreach (var (place, sign) in Goals())
        {
            Assert.Equal(1, sign.Alpha);
            LiesThere(place, sign.Transform);
            if (sign == Hud.battleMap.controlPoint) continue;
            var isOurs = (sign == Hud.battleMap.airport1) == (own.Team == TEAM_TYPE.TEAM_1);
            var tower = Game.Stage.Roots.SelectMany(static root => root.AllBelow<AirportUI>()).MinBy(it => Vector2.Distance(place, new(it.Transform.Parent!.Position.X, it.Transform.Parent.Position.Z)))!;
            Assert.Equal((isOurs, isOurs), (sign.Color == SideColors.Own, tower.icon.Color != SideColors.Enemy));
        }

        void LiesThere(Vector2 place, Transform mark)
        {
            var (picture, sea, way) = (Hud.battleMap.mapTex, place - own.Body.GetPos(), (mark.Position - home).AsVector2());
            Assert.InRange(Vector2.Distance(Vector2.Normalize(sea * upwards), Vector2.Normalize(way)), 0, 0.1f);
            Assert.Equal(sea.Length() / Battle.map.minimapSize[2], way.Length() / (picture.Width * picture.Transform.WorldScale.X), 0.02f);
        }
    }
}
