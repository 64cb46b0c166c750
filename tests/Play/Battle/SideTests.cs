using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Battle;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What a captain is shown and told is his own story, on whichever side he sails.</summary>
public sealed partial class SideTests : StoryTest
{
    /// <summary>All but the training, with the side on which it is fought first.</summary>
    public static TheoryData<string, int> Modes =>
        [.. Wishes.Modes.Index().Where(static mode => mode.Item != "training").Select(static mode => (mode.Item, mode.Index % 2 + 1))];

    /// <summary>Two battles in the same game, one on each side: the first is won, the second lost.</summary>
    [Theory, MemberData(nameof(Modes))]
    public void Each_captain_reads_his_own_story_from_the_first_look_to_the_purse(string mode, int firstSide)
    {
        var map = Wishes.Map(mode)!.id;
        var music = Loops().ToList();
        var lessons = new List<string>();
        var kept = sample.Harbour.World.Accounts.Find(Me.id)!.player;
        sample.Harbour.Change(() =>
        {
            foreach (var player in new[] { Me, kept })
                player.TeachAllBut(GameConfig.GUIDE_ESCORT, GameConfig.GUIDE_STOP, GameConfig.GUIDE_ASSAULT_ATTACK,
                    GameConfig.GUIDE_ASSAULT_DEFEND, GameConfig.GUIDE_AIRPORT, GameConfig.GUIDE_TEAMDEATH);
        });
        Game.Stage.Input += Listen;
        foreach (var isWon in new[] { true, false })
        {
            FightsToTheEnd(map, isWon ? firstSide : 3 - firstSide, isWon);
            Assert.Equal(music, Loops());
        }
        var expected = new[] { firstSide, 3 - firstSide }.Select(side => Told(map, (TEAM_TYPE)side).Lesson).Distinct();
        Assert.Equal(expected.SelectMany(static words => words.Split('|', StringSplitOptions.RemoveEmptyEntries)), lessons);
        // Nor will he hear it after the next login.
        Assert.Equal(Me.gameNewGuide, kept.gameNewGuide);

        void Listen()
        {
            if (GameCore.Instance.GetGameBattle()?.batUI is not BatUISource { guideTopBorder.IsActive: true, guideTopText: var officer }) return;
            if (officer.Object.IsActive && officer.keyText != lessons.LastOrDefault()) lessons.Add(officer.keyText);
        }
    }

    /// <summary>All the while the figures on the screen are the servers'.</summary>
    void FightsToTheEnd(int map, int side, bool isWon)
    {
        var before = Purse;
        Open(side, map, Destroyer, friendsSide: null, choose: true);
        ChoosesAmongHisMates(map, side);
        ReadsThePoster(map);
        TakeTheHelm();
        var onlooker = new Onlooker(sample);
        Game.Stage.Input += onlooker.Look;
        KnowsFriendFromFoe();
        KnowsHisTask(map);
        SinksOthers(all: isWon);
        IsSunk(Told(map, Own.Team).Gunner);
        ReadsWhoHasDoneWhat();
        GoesDown();
        if (!isWon) ComesBack();
        Game.Play(1);
        ObeysHisHands();
        SeesThatAllIsWell();

        Finish(isWon ? Own.Team : 3 - Own.Team);
        LearnsHowItEnds(isWon ? "VICTORY" : "DEFEAT", map, before);
        Game.Stage.Input -= onlooker.Look;
        Assert.Equal("", onlooker.Untrue);
        Assert.True(Purse.Gold > before.Gold);
        Assert.Equal(isWon, Purse.Trophies > before.Trophies);
        Assert.Equal(isWon ? 1 : 0, Purse.Chests - before.Chests);
    }

    void ChoosesAmongHisMates(int map, int side)
    {
        Game.Reach(() => Game.Stage.FindAny<SelectShipPanel>() is { allyInfo.Count: > 0 });
        var choice = Game.Stage.FindAny<SelectShipPanel>()!;
        ReadsTheMap(choice.itemMap, map, side);
        var cards = choice.itemTop.Child<Transform>("SpriteTB/GridShip").Children;
        var names = cards.Select(static card => card.Child<Label>("ItemName/LabelName")).ToLookup(static name => name.Color, static it => it.Text);
        Assert.Equal(Me.name, Assert.Single(names[SideColors.Self]));
        Assert.Equal(4, names[SideColors.Own].Count());
        ConfirmTheShip();
    }

    /// <summary>His own harbour lies below, and his side's marks are on it.</summary>
    void ReadsTheMap(MapCard card, int map, int side)
    {
        var row = ShipDB.GetMapInfo(map)!;
        Assert.Equal((row.name, Told(map, (TEAM_TYPE)side).Aim), (card.labelName.keyText, card.labelDesc.keyText));
        Assert.Equal(row.minimaprot[side - 1] ? 180 : 0, (int)card.textureMap.Transform.LocalEulerAngles.Z);
        Assert.Equal(row.minimapLine != "", card.mapLine.Object.Active);
        Assert.NotNull(card.Transform.Find($"{row.minimap}_{side}(Clone)"));
    }

    /// <summary>Who will meet whom, in which ships and what for.</summary>
    void ReadsThePoster(int map)
    {
        Assert.Null(Game.Stage.FindAny<SelectShipPanel>());
        var poster = Game.Stage.FindAny<BattleInfoPop>()!;
        ReadsTheMap(poster.itemMap, map, (int)Own.Team);
        foreach (var (half, isOurs) in new[] { (poster.itemAlly, true), (poster.itemEnemy, false) })
        {
            Assert.Equal(Told(map, TeamOf(isOurs)).Task, half.Child<Label>("SpriteTag/LabelName").keyText);
            var rows = half.Object.AllBelow<BattleInfoRow>().OrderBy(static row => row.labelName.Text).ToList();
            var captains = SeatsOf(isOurs).OrderBy(static seat => seat.User.nickname);
            Assert.Equal(
                captains.Select(seat => (seat.User.nickname, Design(seat).name.ToUpperInvariant(), ColorOf(seat))),
                rows.Select(static row => (row.labelName.Text, row.labelShipName.keyText, row.labelName.Color)));
            Assert.DoesNotContain(rows, static row => row.spriteWifi.Object.IsActive);
        }
    }

    void KnowsHisTask(int map)
    {
        var (row, told) = (ShipDB.GetMapInfo(map)!, Told(map, Own.Team));
        Assert.Equal((row.name, told.Aim), (Hud.startUI.mapName.keyText, Hud.startUI.startHint.keyText));
        Assert.Contains(told.Task, Panel);
        Assert.Equal(row.minimap, Path.GetFileNameWithoutExtension(Hud.battleMap.mapTex.Path));
        Assert.Equal(row.minimapLine != "", Hud.battleMap.mapTexLine.Alpha > 0);
        SeesEachShore();
    }

    /// <summary>There is land, or a rock awash, to be seen wherever a ship would run aground.</summary>
    void SeesEachShore()
    {
        foreach (var wall in Fight.Outline.svgShapes)
        {
            if (wall.userData is not (XBox2D.NORMAL_WALL_DEF or XBox2D.LOW_WALL_DEF)) continue;
            var least = wall.userData == XBox2D.LOW_WALL_DEF ? -1 : 0;
            foreach (var shore in wall.shapes)
                Assert.True(shore.Vertices.Any(place => RisesNear(place, least)), $"Nothing is seen at {shore.Vertices[0]}");
        }

        bool RisesNear(Vector2 place, float height) =>
            Enumerable.Range(0, 12).Select(part => place + FromBow(part * 30) * 3).Any(near => Game.Stage.Scenery.GroundAt(near.X, near.Y) > height);
    }

    /// <summary>Figures that all differ: whoever mistakes one for another is found out.</summary>
    /// <param name="all">Nobody is left on the other side.</param>
    void SinksOthers(bool all)
    {
        var (own, mates, enemies) = (Own, Mates, Enemies);
        var (kills, ofMates, lost) = all ? (3, 2, 3) : (2, 1, 4);
        // The last one is his, then.
        if (all) enemies.Reverse();
        Strike(enemies[0], own, 1000);
        foreach (var enemy in enemies.Take(kills)) Strike(own, enemy);
        if (all) foreach (var enemy in enemies.Skip(kills)) Strike(own, enemy, 100);
        foreach (var enemy in enemies.Skip(kills).Take(ofMates)) Strike(mates[0], enemy);
        foreach (var mate in mates.Take(lost)) Strike(enemies[0], mate);

        // Each one in a row has a sound of its own.
        Assert.Contains($"kill_{kills}", Sounds(1));
        Assert.Equal(0, Camera.Main!.Grey);
        // The last one to whose end he has helped, which mends him.
        Assert.Equal(enemies[all ? 0 : 1].User.nickname, Hud.killPanel.killName.Text);
        Assert.Equal(all, Hud.killPanel.allKillGo.Active);
        Assert.Matches("[1-9]", Hud.killPanel.rewardLabel.Text);
        Assert.InRange(int.Parse(Hud.killPanel.rateLabel.Text), 1, 100);
        foreach (var ship in Battle.remoteWorld!.ships)
        {
            var name = ship.property.nickName;
            Assert.Equal((name, ship.IsDead() ? 0 : ship.GetCurrentHp()), (name, Seen(ship).shipUI!.lifeBar.curLife));
            Assert.True(!ship.IsDead() || Burns(Seen(ship)), $"{name} sinks without a flame");
        }
        Assert.True(Hud.pc.Object.IsActive, "Others were sunk, and he can't steer");
    }

    /// <summary>While he holds a key.</summary>
    /// <param name="gunner">Not only captains sink ships; null where they do.</param>
    void IsSunk(string? gunner)
    {
        var (own, enemy) = (Own, Enemies[1]);
        Game.Stage.Keyboard.Press(Key.W);
        Game.Play(0.5f);
        if (gunner == null) Strike(enemy, own);
        else
            using (Fight.Enter())
            {
                var hit = Fight.Casualties.Blame(null, own, GUN_TYPE.GUN_PLANE, Deadly, Fight.Frame);
                Fight.Gunnery.Add(0, own.Body.GetPos(), GUN_TYPE.GUN_PLANE, Fight.Frame, hit);
            }
        Game.Play(1);
        Assert.Contains(gunner ?? enemy.User.nickname, Hud.sunkBy.Text);
        Assert.Equal(1, Camera.Main!.Grey);
        Assert.Null(Game.Stage.FindAny<TargetFrameUI>());
        Assert.InRange(Hud.playerUI!.lifeBar.lifeBar.FillAmount, 0, 0.1f);
        var news = Hud.killTipGrid.Transform.Children[^1].Object.Get<UIKillTip>()!;
        Assert.Contains(gunner ?? Named(enemy), news.KillLabel.Text);
        Assert.Equal(Named(own), news.TargetLabel.Text);
        Game.Stage.Keyboard.Release(Key.W);

        string Named(Seat seat) => $"{SideColors.Tag(IsOurs(seat))}{seat.User.nickname}[-]";
    }

    void ReadsWhoHasDoneWhat()
    {
        Game.Stage.Keyboard.Press(Key.Tab);
        Game.Play(0.5f);
        var deeds = Fight.Seats
            .Select(static seat => (seat.User.nickname, $"{seat.Tally.Kills}", $"{seat.Tally.Deaths}", $"{seat.Tally.Assists}", seat.Body.IsDead()));
        var shown = Table.Object.AllBelow<ScoreRow>()
            .Select(static row => (row.labelName.Text, row.labelElim.Text, row.labelDead.Text, row.labelAssist.Text, row.spriteDead.Active));
        Assert.Equal(deeds.Order(), shown.Order());
        // Who has done most stands first.
        Assert.True(FromTheTop(Table.itemSelf).First().Data!.isSelf);
        foreach (var half in new[] { Table.itemSelf, Table.itemEnemy })
        {
            var tallies = FromTheTop(half).Select(row => Fight.SeatOf(row.Data!.GetId())!.Tally);
            var merits = tallies.Select(static it => it.Kills + it.Assists * 0.5f - it.Deaths).ToList();
            Assert.Equal(merits.OrderDescending(), merits);
        }
        Game.Stage.Keyboard.Release(Key.Tab);

        static IEnumerable<ScoreRow> FromTheTop(ScoreSide half) =>
            half.Object.AllBelow<ScoreRow>().OrderByDescending(static row => row.Transform.Position.Y);
    }

    /// <summary>The own ship burns until the sea puts her out, and is seen to sink before she is back.</summary>
    /// <remarks>Meanwhile he wonders whether to stay.</remarks>
    void GoesDown()
    {
        var (burns, heights, hasPlate) = (new List<bool>(), new List<float>(), new List<bool>());
        Game.Play(0.2f);
        Game.Hand.Tap("SettingBtn");
        Game.Reach(() =>
        {
            var ship = Seen(Own);
            if (!ship.shipTrans.Object.IsActive) return !Own.Body.IsDead();
            burns.Add(Burns(ship));
            heights.Add(ship.shipTrans.Position.Y);
            hasPlate.Add(ship.shipUI!.Object.IsActive);
            return !Own.Body.IsDead();
        });
        // She looks ahead again.
        Game.Play(0.5f);
        Assert.InRange(Vector2.Distance(Own.Body.box2d.bodyForward, Battle.camFllow.GetCameraPlaneForward()), 0, 0.2f);
        Assert.Equal((true, false), (burns[0], burns[^1]));
        Assert.Equal((true, false), (hasPlate[0], hasPlate[^1]));
        Assert.True(heights[^1] < heights[0] - 0.5f, $"She sinks from {heights[0]} to {heights[^1]}");

        Game.Play(1);
        Assert.NotNull(Game.Stage.FindAny<SettingBorder>());
        Assert.False(Game.Stage.Platform.HoldsMouse);
        Assert.False(Hud.startUI.TimeLeft.Object.IsActive, "The battle opens once more");
        Game.Hand.Tap("SettingBorder(Clone)/Body/BtnCancel");
        Game.Play(0.5f);
        Assert.True(Game.Stage.Platform.HoldsMouse);
        Assert.Equal(0, Battle.pc.GetUserCmd(Battle.remoteWorld!.selfShip, 0)!.forward);
    }

    /// <summary>His line was lost for a moment.</summary>
    void ComesBack()
    {
        GameCore.Instance.ReStart();
        Game.Play(0.1f);
        Assert.False(Game.Stage.Platform.HoldsMouse);
        Game.Play(1);
        TakeTheHelm();
        KnowsFriendFromFoe();
    }

    /// <summary>He sails ahead and to starboard, fires and turns his view.</summary>
    void ObeysHisHands()
    {
        Assert.Contains(Loops(), static name => name.Contains("GuideSea"));
        var (keyboard, ship, view) = (Game.Stage.Keyboard, Own.Body, Battle.camFllow.curRotAngle);
        var (from, ahead) = (ship.GetPos(), ship.box2d.bodyForward);
        foreach (var key in new[] { Key.W, Key.D, Key.MouseLeft }) keyboard.Press(key);
        Look(600);
        keyboard.Release(Key.MouseLeft);
        Game.Play(2.5f);
        foreach (var key in new[] { Key.W, Key.D }) keyboard.Release(key);
        var (way, turned) = (ship.GetPos() - from, ship.box2d.bodyForward);
        Assert.True(Vector2.Dot(way, ahead) > 3);
        Assert.True(ahead.Y * turned.X - ahead.X * turned.Y > 0.05f);
        Assert.True(Battle.camFllow.curRotAngle > view + 0.1f);
        Assert.NotEmpty(Fight.Gunnery.Reloading(Own, Fight.Frame));
    }

    /// <summary>What belongs to the beginning, or to a moment, has gone; who was sunk is back, and whoever is afloat is seen.</summary>
    void SeesThatAllIsWell()
    {
        Assert.All(Hud.startUI.panels, static panel => Assert.Equal(1, panel.Alpha));
        Assert.Equal(0, Camera.Main!.Grey);
        var (start, kills) = (Hud.startUI, Hud.killPanel);
        Assert.Equal("", Signs.Showing(
            ("backdrop", start.backdrop.Object), ("sunk", kills.killGo), ("all sunk", kills.allKillGo), ("detected", Hud.detectedHint)));
        Assert.Empty(Seen("ship_down_water"));
        Assert.Equal(0, Soot(Seen(Own)), 0.05f);
        Assert.False(Burns(Seen(Own)));

        var sight = Hud.battleMap.mapTrans.Children.Select(static it => it.Find("BMSight(Clone)")).OfType<Transform>().Single();
        Assert.InRange(Vector2.Distance(Battle.camFllow.GetCameraPlaneForward() * Upwards, sight.Up.AsVector2()), 0, 0.1f);

        foreach (var ship in Battle.remoteWorld!.ships.Where(static ship => !ship.IsDead()))
        {
            Assert.True(Seen(ship).shipTrans.Object.IsActive, $"{ship.property.nickName} isn't seen");
            if (Seen(ship).shipUI is not { Object.IsActive: true } plate) continue;
            Assert.False(plate.deadIcon is { Alpha: > 0 }, $"{ship.property.nickName} is back with a skull");
            Assert.False(plate.infoWidget is { Object.Active: false }, $"{ship.property.nickName} is back without a name");
        }
        foreach (var seat in Fight.Seats)
        {
            var (name, rank) = (seat.User.nickname, Seen(seat).shipUI!.battleLevel!);
            Assert.Equal((name, ShipUI.LevelImage(seat.Body.GetCaptainLevel())), (name, rank.SpriteName));
        }
        Assert.Equal(Own.Body.GetCaptainLevel(), Hud.playerUI!.Level);
        Assert.True(Hud.playerUI.Level > 1);
        Assert.Contains(Enemies, static seat => seat.Body.GetCaptainLevel() > 1);
    }
}
