using System.Numerics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;

namespace Tessarn.Tests.Play.Battle;

/// <summary>Battles that the lobby opens, seen by a captain of either side. The other ships lie still and do what the test wants.</summary>
public abstract partial class SeaTest : PlayTest, IDisposable
{
    protected const int Battleship = 0, Destroyer = 2, Carrier = 12, Submarine = 13;
    protected const int CaptureMap = 1, DeathmatchMap = 2, EscortMap = 3, AssaultMap = 4, AirportMap = 5;
    protected const float Deadly = 1e7f;

    private protected SampleGame sample = null!;
    /// <summary>What the screen has said in English alone.</summary>
    readonly HashSet<string> untranslated = [];

    /// <param name="account">Who plays; null where each test begins by itself.</param>
    protected SeaTest(string? account = "vip")
    {
        if (account != null) Begin(account);
    }

    /// <summary>Starts the game for another player, or at another pace.</summary>
    /// <param name="battle">Leads right into a battle; the lobby opens all others.</param>
    protected void Begin(string account, string battle = "", int fps = 30)
    {
        if (sample != null) Dispose();
        ClassWide.Reset();
        sample = new(account, battle, fps, seed: 1);
        sample.Game.Reach(sample.Arrive);
        ReadAlong();
    }

    /// <summary>What only code says, no check of the content can see: here it is shown.</summary>
    void ReadAlong()
    {
        var others = ShipOutsideDB.shipOutside!.language.Keys.Where(static code => code != "en");
        var texts = others.Select(static code => ResourceLoader.LoadLanguage(code)!.SelectMany(static part => part.Keys).ToHashSet()).ToList();
        var translate = Label.Translate;
        Label.Translate = key =>
        {
            if (key.Any(char.IsLetter) && !texts.TrueForAll(known => known.Contains(key))) untranslated.Add(key);
            return translate(key);
        };
    }

    public virtual void Dispose()
    {
        sample.Dispose();
        HaveNoFaults(Game);
        Assert.Empty(untranslated);
    }

    private protected DrivenGame Game => sample.Game;
    private protected Fight Fight => sample.Fight;
    protected static GameBattle Battle => GameCore.Instance.GetGameBattle()!;
    protected static BatUISource Hud => (BatUISource)Battle.batUI;
    protected static PlayerController Controls => (PlayerController)Battle.pc;

    private protected Seat Own => Fight.Seats.First(static seat => seat.Captain != null);
    private protected List<Seat> Mates => [.. Fight.Seats.Where(seat => seat != Own && IsOurs(seat))];
    private protected List<Seat> Enemies => [.. Fight.Seats.Where(seat => !IsOurs(seat))];
    private protected bool IsOurs(Seat seat) => seat.Team == Own.Team;
    /// <summary>Enemies that stay where they are seen: submarines would dive.</summary>
    private protected List<Seat> Afloat => Enemies.FindAll(static seat => !seat.Body.CheckHasDiveSkill());

    /// <summary>Leads from the lobby into a battle, to where its captain may steer.</summary>
    protected void Sail(int side, int map = EscortMap, int ship = Destroyer, int? friendsSide = null)
    {
        Open(side, map, ship, friendsSide);
        TakeTheHelm();
    }

    /// <param name="friendsSide">The side of another player, who has such a ship too; null if he is alone.</param>
    /// <param name="choose">Lets them choose their ships first.</param>
    /// <returns>The friend's account.</returns>
    private protected string? Open(int side, int map, int ship = Destroyer, int? friendsSide = null, bool choose = false,
        BattleKind kind = BattleKind.Normal)
    {
        var world = sample.Harbour.World;
        string? friend = null;
        sample.Harbour.Change(() =>
        {
            List<(Account, int)> captains = [(world.Accounts.Open(Me.id)!, side)];
            if (friendsSide is { } other) captains.Add((Newcomer.Create(world, new() { ["udId"] = "friend" }, "SE", "regular"), other));
            foreach (var (captain, _) in captains)
            {
                var dock = captain.player.dock;
                (dock.current, dock.ships[ship].level) = (ship, Math.Max(1, dock.ships[ship].level));
            }
            world.Matches.Open(world, kind, map, captains, choose);
            friend = captains.ElementAtOrDefault(1).Item1?.Id;
        });
        new MatchGame(Me.id, null).StartPolling();
        return friend;
    }

    /// <summary>Confirms the ship that is proposed, and comes to the poster.</summary>
    protected void ConfirmTheShip()
    {
        var helmsman = new Helmsman(Game);
        Game.Reach(() =>
        {
            helmsman.Play();
            return Game.Stage.FindAny<BattleInfoPop>() != null;
        });
        Game.Play(0.1f);
    }

    /// <summary>Plays until the captain may steer, and his screen has told where he is.</summary>
    protected void TakeTheHelm()
    {
        // A friend who doesn't come is waited for.
        Game.Reach(static () => GameCore.Instance.battle is { state: BattleState.RUN_GAME, pc: PlayerController { pause: false } }, 90);
        Game.Play(0.2f);
        foreach (var seat in Fight.Seats) seat.Pilot.MayMove = seat.Pilot.MayFire = false;
    }

    /// <summary>The battle runs, and he sees it.</summary>
    protected static bool IsAtSea() => GameCore.Instance.battle is { state: BattleState.RUN_GAME };

    /// <summary>Somebody hits another, who is sunk by it if nothing else is said.</summary>
    private protected void Strike(Seat by, Seat victim, float points = Deadly, GUN_TYPE type = GUN_TYPE.GUN_HE_CANNON)
    {
        using (Fight.Enter()) Fight.Gunnery.Hit(by, victim, victim.Body.GetPos(), type, points, Fight.Frame);
    }

    /// <summary>Ends the battle, in which the winners have done what they were there for.</summary>
    protected void Finish(TEAM_TYPE winner)
    {
        using (Fight.Enter())
            if (Fight.Mode.Structure(winner) is { } target)
                Fight.Mode.Strike(winner, null, target, GUN_TYPE.GUN_HE_CANNON, Deadly, Fight.Frame);
        Game.Play(0.5f);
        Fight.Finish(winner);
    }

    /// <summary>From the end of a battle over the reward to its table.</summary>
    protected ScoreTotalPop GoOnToTheTable(Action<RewardPop>? read = null)
    {
        Game.Reach(() => Game.Stage.FindAny<RewardPop>() != null);
        Game.Play(4);
        read?.Invoke(Game.Stage.FindAny<RewardPop>()!);
        Game.Hand.Tap("PopReward(Clone)/BtnClose");
        Game.Play(2);
        return Table;
    }

    /// <summary>Another game comes to the battle.</summary>
    /// <param name="hear">Takes what the servers tell it.</param>
    protected KVBattleNetworkMT Dial(string account, Action<BattleRecord?> hear)
    {
        var line = new KVBattleNetworkMT(GameConfig.SERVER, GameConfig.BAT_PORT);
        var login = new PB_TN_CS_Login { user_id = account, version = GameConfig.BATTLE_VERSION };
        line.AddConnectedListener(() => line.SendPacket(NetPacket.Build(login)));
        line.AddHandleMsgListener((_, packet) => hear(Messages.Read(packet)));
        line.Connect();
        Game.Stage.Input += line.Update;
        return line;
    }

    /// <summary>Turns the view by so many pixels of the mouse, as a hand would.</summary>
    protected void Look(float pixels)
    {
        for (var i = 0; i < 10; i++) { Game.Stage.Pointers.Turn(new(pixels / 10, 0)); Game.Play(0.03f); }
    }

    /// <summary>Turns the view until it points there.</summary>
    protected void LookAt(Vector2 way)
    {
        var helmsman = new Helmsman(Game);
        Game.Reach(() => helmsman.LookAt(way), 20);
    }

    /// <summary>The way on a bearing from the own bow, in degrees to starboard.</summary>
    protected Vector2 FromBow(float bearing) =>
        Vector2.Transform(Own.Body.box2d.bodyForward, Matrix3x2.CreateRotation(-float.DegreesToRadians(bearing)));

    /// <summary>Lays a ship broadside, on a bearing from the own bow in degrees.</summary>
    private protected void LayBeside(Seat other, float bearing, float away = 60) =>
        Put(other, Own.Body.GetPos() + FromBow(bearing) * away, FromBow(bearing + 90));

    /// <summary>Lays a ship there, her bow on that way.</summary>
    private protected void Put(Seat seat, Vector2 place, Vector2 ahead)
    {
        var (hull, bow) = (seat.Body.box2d, seat.Body.box2d.bodyForward);
        var angle = hull.GetAngle() + MathF.Atan2(bow.X * ahead.Y - bow.Y * ahead.X, Vector2.Dot(bow, ahead));
        using (Fight.Enter()) hull.SetTransform1(place, angle);
        // Its captain's game goes by itself.
        if (seat == Own) Battle.remoteWorld!.selfShip.box2d.SetTransform1(place, angle);
    }

    /// <summary>Sends torpedoes, or an aircraft, at the own ship.</summary>
    /// <param name="past">By how many degrees they miss her.</param>
    private protected void Send(Seat by, CannonProperty gun, float past = 0)
    {
        using var visit = Fight.Enter();
        var atOwn = Geometry.AngleTo(Own.Body.GetPos() - by.Body.GetPos()) + float.DegreesToRadians(past);
        var shot = new PB_TN_FireCmd { ang = by == Own ? 0 : atOwn };
        if (gun.type == ShipDB.GUN_PLANE) Fight.Squadrons.Launch(by, shot, gun);
        else Fight.Torpedoes.Launch(by, shot, gun, Fight.Frame);
    }

    /// <summary>Her tubes, or her aircraft.</summary>
    private protected static CannonProperty Weapon(Seat of) =>
        of.Body.property.cannons.Find(static gun => gun.GetGunType().IsLaunched)!;
}
