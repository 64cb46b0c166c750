/*
 * Decides when a battle is won and what the players hear of its course. ModeRules.Of picks the
 * rules and Begin tells the first record. After that Decide runs Judge, which in the modes with an
 * object in the shared world copies its counters, works out state and speed from the ships nearby,
 * and may call Fight.Finish. Make then packs the fields as Judge left them, so it has to come
 * second. Copied counters are overwritten at the next Judge, so a value changed here lasts only if
 * the world's object takes it up from the told record.
 */
using System.Numerics;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Harbour.Battle.Rules.Geometry;

namespace Tessarn.Harbour.Battle.Rules;

/// <summary>A record that decides something, packed for the players and as it is for the battle's own world.</summary>
sealed record Decision(NetPacket Packet, BattleRecord Body)
{
    /// <summary>
    /// T is the record's own type at the call, so Build is handed that type and not the bare
    /// BattleRecord. Packet and Body come from the same object and so agree.
    /// </summary>
    public static Decision Of<T>(T record) where T : BattleRecord => new(NetPacket.Build(record), record);
}

/// <summary>
/// What a battle is about. The mode's object lives in the shared simulation and goes on by itself; these rules look at it
/// after each frame and tell everybody when its course changes.
/// </summary>
abstract class ModeRules(Fight fight) : IRule
{
    /// <summary>
    /// The start lock of Capture, Escort and Assault, and the rope of Capture and Assault; Escort
    /// has its own LongRope.
    /// </summary>
    protected const int LockFrames = 200, RopeFrames = 60;
    /// <summary>Even an unchanged course is told again now and then.</summary>
    const int RepeatFrames = 50;

    protected readonly Fight Fight = fight;

    /// <summary>
    /// A mode that is not named here is played as Airports.
    /// </summary>
    public static ModeRules Of(GAME_MODE mode, Fight fight) => mode switch
    {
        GAME_MODE.GM_Teamdeath => new Deathmatch(fight),
        GAME_MODE.GM_CapturePoint => new Capture(fight),
        GAME_MODE.GM_Guide => new Training(fight),
        GAME_MODE.GM_Escort => new Escort(fight),
        GAME_MODE.GM_Assault => new Assault(fight),
        _ => new Airports(fight),
    };

    public abstract int TotalFrames { get; }
    /// <summary>Where a team's ships are needed, and how near; null when only the enemy matters.</summary>
    public virtual (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => null;
    /// <summary>What a team may fire at besides ships.</summary>
    public virtual Vector2? Structure(TEAM_TYPE team) => null;
    /// <summary>Who has won when the time is over.</summary>
    public abstract TEAM_TYPE WinnerAtTheEnd();
    /// <summary>Two figures whose order tells the winner.</summary>
    public abstract (uint Team1, uint Team2) Scores(TEAM_TYPE winner);

    /// <summary>
    /// Without a record from Make nothing is told, and the battle begins silently.
    /// </summary>
    public virtual void Begin() { if (Make(Fight.FirstFrame) is { } first) Fight.Tell(first); }

    /// <summary>The mode as it stands; null before there is anything to be seen of it.</summary>
    public abstract Decision? Make(int frame);
    /// <summary>Looks at the world and settles the mode's course. True when it is another one than before.</summary>
    protected abstract bool Judge(int frame);

    public virtual void Decide(int frame)
    {
        // Begin has already told the record of this frame, and there is nothing to judge yet.
        if (frame == Fight.FirstFrame) return;
        // Judge must stay on the left of the ||: the other way round it would be skipped on each
        // 50th frame, and with it the counting, the credits and the check for a winner.
        if ((Judge(frame) || frame % RepeatFrames == 0) && Make(frame) is { } record) Fight.Tell(record);
    }

    /// <summary>What a hit takes, when the mode wants it otherwise.</summary>
    public virtual int Harm(Seat victim, GUN_TYPE type, int points) => points;

    /// <summary>Seconds until a sunk ship sails again.</summary>
    public virtual int ReturnSeconds(TEAM_TYPE team) => 12;
    /// <summary>Whoever has the clock against him comes back sooner.</summary>
    protected static int Sooner(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? 8 : 24;
    /// <summary>
    /// Assault puts its attackers elsewhere once they have taken the first point.
    /// </summary>
    public virtual PB_TN_MoveState Berth(Seat seat, int frame) => Casualties.Berth(Fight, seat, frame);
    public virtual void OnSunk(Seat victim, Seat? killer, int frame) { }

    /// <summary>A shell or bomb that met no ship.</summary>
    public virtual void Strike(TEAM_TYPE team, Seat? by, Vector2 at, GUN_TYPE type, float points, int frame) { }
    /// <summary>
    /// Null means that the thing struck does not count in this mode, and nothing is taken from it.
    /// </summary>
    public virtual PB_TN_SC_HittedPlayer? StrikeStructure(Seat by, object? struck, GUN_TYPE type, float points, int frame) => null;
    /// <summary>Whether bombs of a team have a target here that is no ship.</summary>
    public virtual bool IsStructure(TEAM_TYPE team, Vector2 at) => false;
    /// <summary>What shoots at a team's aircraft here, besides ships.</summary>
    public virtual uint? AirGuns(TEAM_TYPE team, Vector2 at, float reach) => null;

    /// <summary>Ships of a team at the surface within a circle. They are credited with being there.</summary>
    protected int Count(TEAM_TYPE team, Vector2 at, float radius, bool attacks)
    {
        // Counting has a side effect on the tallies, so it may run only once per team and frame; a
        // second call would credit the same ships twice.
        var count = 0;
        foreach (var seat in Fight.Seats)
        {
            // A ship exactly on the edge still counts. One that dives neither holds a place nor
            // earns anything by it.
            if (seat.Team != team || seat.Body.IsDead() || seat.Body.IsSubmerged || Vector2.Distance(seat.Body.GetPos(), at) > radius) continue;
            count++;
            // The shares are per frame: 50 frames inside bring 10 experience, and 15 for capturing
            // or containing.
            seat.Tally.Experience += 0.2f;
            if (attacks) seat.Tally.Capture += 0.3f;
            else seat.Tally.Contain += 0.3f;
        }
        return count;
    }

    /// <summary>When the time is over the attackers may go on as long as one of them is there; alone, the rope burns down.</summary>
    protected static bool RopeIsOut(bool areThere, int full, ref int left, ref bool isHeld)
    {
        // The caller starts with isHeld true and left at 0. The first call with nobody there
        // therefore only lights the rope: isStarted is false, left becomes full, and the answer is
        // false. A later call that finds left at 0, the rope already let go and still nobody
        // there, answers true. Had an attacker come back by then, the rope would be full again.
        var isStarted = !isHeld;
        isHeld = areThere;
        // isHeld is already renewed at this point, so the record shows who holds the rope even
        // while it still burns.
        if (left > 0) return false;
        if (isStarted && !areThere) return true;
        left = full;
        return false;
    }

    /// <summary>
    /// Static and given the fight, because the subclasses call it from field initialisers, where
    /// instance members cannot be used yet.
    /// </summary>
    protected static MapPlace Place(Fight fight, string name)
    {
        // When the map has no place of that name, Find gives the default value, known by its null
        // Name. The mode then plays around the origin with a radius of 40.
        var place = fight.Outline.places.Find(p => p.Name == name);
        return place.Name == null ? new(name, Vector2.Zero, 40) : place;
    }

    /// <summary>
    /// A draw gives TEAM_NEUTRAL, so callers must be ready for a battle without a winner.
    /// </summary>
    protected static TEAM_TYPE Ahead(int one, int two) => one == two ? TEAM_TYPE.TEAM_NEUTRAL : one > two ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
    /// <summary>
    /// Anything other than TEAM_1 gives TEAM_1, the neutral value too.
    /// </summary>
    public static TEAM_TYPE Against(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? TEAM_TYPE.TEAM_2 : TEAM_TYPE.TEAM_1;
}

/// <summary>The team that sinks most wins.</summary>
sealed class Deathmatch(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    const int Target = 10;
    int one, two;

    public override int TotalFrames => 3000;
    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(one, two);
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => ((uint)one, (uint)two);

    public override Decision? Make(int frame) => Decision.Of(
        new PB_TN_SC_Teamdeath { frame = (uint)frame, id = Id, cur_frame = frame - 1, max_frame = TotalFrames, team1score = one, team2score = two, target_score = Target });

    protected override bool Judge(int frame)
    {
        var (before1, before2) = (one, two);
        // A team's score is the other team's deaths, so a loss counts for the enemy whoever caused
        // it. The sums are made anew each frame and not counted up, so they cannot drift from the
        // tallies.
        one = Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_2).Sum(static s => s.Tally.Deaths);
        two = Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_1).Sum(static s => s.Tally.Deaths);
        // Both may get there in the same frame: 11 to 10 is a win for team 1, 10 to 10 ends as a
        // draw.
        if (one >= Target || two >= Target) Fight.Finish(WinnerAtTheEnd());
        return (one, two) != (before1, before2);
    }
}

/// <summary>Take the point, then hold it until the count is full.</summary>
class Capture(Fight fight) : ModeRules(fight)
{
    protected const uint Id = 100;
    const int Full = 1000, TakeSpeed = 6, FallSpeed = 3, MostHelpers = 3;
    /// <summary>
    /// A subclass may set another length; OvertimeScore and the percentages in Scores follow it.
    /// </summary>
    protected virtual int FullScore => 1200;
    /// <summary>
    /// 1191 of 1200: from here on an enemy at the point turns the holder's count into overtime.
    /// </summary>
    int OvertimeScore => FullScore - 9;

    /// <summary>
    /// Stays at LOCK until the world's lock has run down to 0, as Judge leaves it alone before
    /// that.
    /// </summary>
    FOOTHOLD_STATE state = FOOTHOLD_STATE.FOOTHOLD_STATE_LOCK;
    FOOTHOLD_SCORE_STATE holder;
    /// <summary>
    /// The meter has a sign: it fills towards +1000 for team 1 and towards -1000 for team 2. ships1
    /// and ships2 are the ships within the circle at the last Judge.
    /// </summary>
    int meter, speed, ropeLeft, score1, score2, ships1, ships2;
    bool isRopeHeld;
    protected int locked = LockFrames;

    /// <summary>
    /// Looked up afresh at each use, and null while the world has no such object.
    /// </summary>
    protected FootholdObj? Point => Fight.World.foothodObjs.Find(static o => o.id == Id);
    protected readonly MapPlace Where = Place(fight, "capture");

    public override int TotalFrames => 4500;
    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Where.Position, Where.Radius);
    /// <summary>Whoever holds the point comes back late: otherwise the first to take it would keep it.</summary>
    public override int ReturnSeconds(TEAM_TYPE team) => Point?.ScoringTeam is null or TEAM_TYPE.TEAM_NEUTRAL ? base.ReturnSeconds(team) : Point.ScoringTeam == team ? 20 : 6;
    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(score1, score2);

    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner)
    {
        // Whole percents, rounded down: 600 of 1200 is 50, and 1191 is 99. If both stand at 99,
        // the winner below is lifted to 100 so that the order of the figures still tells who won.
        var (one, two) = ((uint)(score1 * 100 / FullScore), (uint)(score2 * 100 / FullScore));
        // A win in overtime may come before the count is full.
        return winner switch { TEAM_TYPE.TEAM_1 => (Math.Max(one, two + 1), two), TEAM_TYPE.TEAM_2 => (one, Math.Max(two, one + 1)), _ => (one, two) };
    }

    public override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_Foothold
    {
        frame = (uint)frame, id = Id, name = "A", type = EFFECT_TYPE.EFFECT_SCORE, pos_x = Where.Position.X, pos_y = Where.Position.Y, radian = Where.Radius,
        lock_frames = locked, state = state, full = Full, current = meter, vel = speed, team1_player_cnt = ships1, team2_player_cnt = ships2,
        score_state = holder, score_full_frames = FullScore, score_overtime_frames = OvertimeScore, team1_score_frames = score1, team2_score_frames = score2,
        rope_full_frames = RopeFrames, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld,
    });

    protected override bool Judge(int frame)
    {
        // Without the object there is nothing to read, and the starting values stand.
        if (Point is not { } point) return false;
        // Meter, scores and rope are left out of the comparison, since they run on in the world by
        // themselves; with them almost any frame would count as a change and be told.
        var before = (state, holder, speed, ships1, ships2, isRopeHeld);
        (meter, score1, score2, locked, ropeLeft) = (point.percent, point.team1Score, point.team2Score, point.lockFrame, point.ropeCurrentFrame);
        // Ships of the team that already scores here are credited with containing, others with
        // capturing. This happens during the lock as well.
        ships1 = Count(TEAM_TYPE.TEAM_1, Where.Position, Where.Radius, attacks: point.ScoringTeam != TEAM_TYPE.TEAM_1);
        ships2 = Count(TEAM_TYPE.TEAM_2, Where.Position, Where.Radius, attacks: point.ScoringTeam != TEAM_TYPE.TEAM_2);
        if (locked == 0)
        {
            state = (ships1 > 0, ships2 > 0) switch
            {
                (true, true) => FOOTHOLD_STATE.FOOTHOLD_STATE_BOTH,
                (true, false) => FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1,
                (false, true) => FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2,
                _ => FOOTHOLD_STATE.FOOTHOLD_STATE_NONE,
            };
            // Take comes first, so that a team which fills the meter in this frame is the holder
            // when Hold looks.
            Take();
            Hold();
        }
        // A change of holder must show here, or the emptied meter and the new rope would reach
        // nobody until the next repeat.
        return before != (state, holder, speed, ships1, ships2, isRopeHeld);
    }

    void Take()
    {
        // One ship gives 6, two 12, three or more 18, with a minus for team 2. With both teams
        // present the meter stands still, and with nobody there it falls back towards 0 by 3.
        speed = state switch
        {
            FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM1 => TakeSpeed * Math.Min(MostHelpers, ships1),
            FOOTHOLD_STATE.FOOTHOLD_STATE_TEAM2 => -TakeSpeed * Math.Min(MostHelpers, ships2),
            FOOTHOLD_STATE.FOOTHOLD_STATE_BOTH => 0,
            _ => -Math.Sign(meter) * FallSpeed,
        };
        // What nobody holds stops at nothing instead of swinging past it.
        if (state == FOOTHOLD_STATE.FOOTHOLD_STATE_NONE && Math.Abs(meter) <= FallSpeed) (meter, speed) = (0, 0);
        if (meter >= Full) Change(FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1);
        if (meter <= -Full) Change(FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2);

        // Taking the point empties the meter, so the other side has the whole way to go again. It
        // also puts out a rope left from the former holder's overtime.
        void Change(FOOTHOLD_SCORE_STATE to) => (holder, meter, speed, ropeLeft, isRopeHeld) = (to, 0, 0, 0, false);
    }

    void Hold()
    {
        // Until a team has filled the meter once there is no score to look at.
        if (holder == FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_NONE) return;
        var isOne = holder is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME;
        // Enemies are the ships of the team that does not hold the point.
        var (score, enemies) = isOne ? (score1, ships2) : (score2, ships1);
        isRopeHeld = enemies > 0;
        // A full score wins at once, even with enemies there. At 1195 with one enemy present the
        // holder goes into overtime with a rope of 60; with none the count simply goes on. In
        // overtime the score no longer matters, only the rope running out.
        if (holder is FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1 or FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2)
        {
            if (score >= FullScore) Win(isOne);
            else if (score >= OvertimeScore && enemies > 0)
                (holder, ropeLeft) = (isOne ? FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME : FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME, RopeFrames);
        }
        else if (ropeLeft <= 0) Win(isOne);
    }

    void Win(bool isOne)
    {
        // The winning state is set before the battle is finished, so that the record told after
        // this Judge carries it.
        holder = isOne ? FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM1_WIN : FOOTHOLD_SCORE_STATE.FOOTHOLD_SCORE_STATE_TEAM2_WIN;
        Fight.Finish(isOne ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2);
    }
}

/// <summary>Team 1 brings its payload to the end of the route before the time is over.</summary>
sealed class Escort(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    /// <summary>
    /// FirstTime is the clock up to the middle of the route, and MoreTime is added once for getting
    /// there.
    /// </summary>
    const int FirstTime = 2200, MoreTime = 2000, LongRope = 80, AloneFrames = 80, ServiceFrames = 10;
    /// <summary>
    /// The guns reach further than the escort circle: an enemy 120 away is fired at but does not
    /// stop the payload.
    /// </summary>
    const float EscortRadius = 50, GunReach = 150, HealShare = 0.01f, GunPoints = 120;

    PAYLOAD_STATE state = PAYLOAD_STATE.PAYLOAD_STATE_LOCK;
    int progress, speed, locked = LockFrames, left = FirstTime, ropeLeft, escorts, alone;
    /// <summary>
    /// The rope counts as held from the start because RopeIsOut needs that to light it, not to end
    /// the battle, on its first call. isPastMiddle is set once and never cleared, so the extra time
    /// cannot be had twice.
    /// </summary>
    bool isRopeHeld = true, isPastMiddle;

    /// <summary>
    /// A map without a list of route points gets a length of 1, which keeps the division in Scores
    /// valid.
    /// </summary>
    int Length => Fight.Outline.bezierEscorts?.Count ?? 1;
    int Middle => Length / 2;
    PhysicsPayloadObj? Payload => Fight.World.GetPayloadObj();

    public override int TotalFrames => 5500;
    public override int ReturnSeconds(TEAM_TYPE team) => Sooner(team);
    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => Payload is { } it ? (it.GetPos(), EscortRadius) : null;
    public override TEAM_TYPE WinnerAtTheEnd() => progress >= Length ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
    /// <summary>
    /// The loser's share is scaled to 99 and stays below the winner's 100: 300 of 400 steps give
    /// 74. The long keeps the product from overflowing.
    /// </summary>
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => winner == TEAM_TYPE.TEAM_1 ? (100u, 0u) : ((uint)(progress * 99L / Length), 100u);

    public override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_Payload
    {
        frame = (uint)frame, id = Id, lock_frames = locked, state = state, left_frames = left, cur_progress = progress, payload_vel = speed,
        team1_player_cnt = escorts, rope_full_frames = LongRope, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld, middle_point = Middle,
    });

    protected override bool Judge(int frame)
    {
        if (Payload is not { } payload) return false;
        var before = (state, speed, escorts, isRopeHeld, isPastMiddle);
        (progress, locked, left, ropeLeft) = (payload.m_curProgress, payload.lockFrame, payload.leftFrame, payload.ropeCurFrame);
        // Nobody is counted or credited during the lock. State stays LOCK until then, so the first
        // frame afterwards is seen as a change and told.
        if (locked > 0) return false;
        escorts = Count(TEAM_TYPE.TEAM_1, payload.GetPos(), EscortRadius, attacks: true);
        var enemies = Count(TEAM_TYPE.TEAM_2, payload.GetPos(), EscortRadius, attacks: false);
        // Frames in a row with no ship of either team near. One escort moves the payload by 5,
        // three or more by 7; an enemy stops it but cannot push it. Only from the 81st lonely
        // frame does it roll back by 1, and never behind the middle once that is reached.
        alone = escorts + enemies == 0 ? alone + 1 : 0;
        (state, speed) = (escorts > 0, enemies > 0) switch
        {
            (true, true) => (PAYLOAD_STATE.PAYLOAD_STATE_BOTH, 0),
            (true, false) => (PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, 4 + Math.Min(3, escorts)),
            (false, true) => (PAYLOAD_STATE.PAYLOAD_STATE_TEAM2, 0),
            _ => (PAYLOAD_STATE.PAYLOAD_STATE_NONE, alone > AloneFrames && progress > (isPastMiddle ? Middle : 0) ? -1 : 0),
        };
        // Comes before the clock is checked, so a payload that reaches the middle just as the time
        // runs out plays on. With 300 left the clock becomes 2300, and isPastMiddle in the
        // comparison below gets it told at once.
        if (!isPastMiddle && progress >= Middle) (isPastMiddle, left) = (true, left + MoreTime);
        // Arrival is looked at before the clock, so it wins even with no time left.
        if (progress >= Length) Fight.Finish(TEAM_TYPE.TEAM_1);
        else if (left <= 0 && RopeIsOut(escorts > 0, LongRope, ref ropeLeft, ref isRopeHeld)) Fight.Finish(TEAM_TYPE.TEAM_2);
        if (frame % ServiceFrames == 0) Serve(payload.GetPos(), frame);
        return before != (state, speed, escorts, isRopeHeld, isPastMiddle);
    }

    /// <summary>The payload mends its escorts and fires at who comes near.</summary>
    void Serve(Vector2 at, int frame)
    {
        foreach (var seat in Fight.Seats)
        {
            var ship = seat.Body;
            var distance = Vector2.Distance(ship.GetPos(), at);
            // Team 1 has to be within the escort circle to be mended, team 2 only within gun reach
            // to be hit. Submerged ships get neither.
            if (ship.IsDead() || ship.IsSubmerged || distance > (seat.Team == TEAM_TYPE.TEAM_1 ? EscortRadius : GunReach)) continue;
            // A ship with nothing to mend is passed over.
            if (seat.Team == TEAM_TYPE.TEAM_1 && ship.dropHp == 0) continue;
            // A positive change mends and a negative one harms. At every tenth frame a ship of
            // 40000 points gets back 400, and an enemy loses 120.
            Fight.Casualties.Change(seat, seat.Team == TEAM_TYPE.TEAM_1 ? MathF.Round(ship.GetMaxHp() * HealShare) : -GunPoints, frame);
        }
    }

    /// <summary>
    /// Only team 2's aircraft are shot at, and the payload's Id names the shooter.
    /// </summary>
    public override uint? AirGuns(TEAM_TYPE team, Vector2 at, float reach) => team == TEAM_TYPE.TEAM_2 && Payload is { } it && Vector2.Distance(it.GetPos(), at) < reach ? Id : null;
}

/// <summary>Team 1 takes point A, then point B, each against the clock.</summary>
sealed class Assault(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    /// <summary>
    /// Full is three phases of 80. What a finished phase has won is kept through floor.
    /// </summary>
    const int Full = 240, Phase = 80, FirstTime = 1800, MoreTime = 1300, SecondLock = 100;
    const float ReturnAround = 60;

    ASSAULT_STATE state = ASSAULT_STATE.ASSAULT_STATE_LOCK;
    /// <summary>
    /// point is 0 while A is fought over and 1 for B.
    /// </summary>
    int point, progress, floor, speed, locked = LockFrames, left = FirstTime, ropeLeft, attackers;
    bool isRopeHeld = true;

    readonly MapPlace first = Place(fight, "assaultA"), second = Place(fight, "assaultB");
    MapPlace Where => point == 0 ? first : second;
    AssaultPointObj? Known => Fight.World.assaultPointObjs.Find(static o => o.id == Id);

    public override int TotalFrames => 5500;
    public override int ReturnSeconds(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? 12 : 16;

    /// <summary>Attackers who have taken A come back there: the way from their harbour to B is too long.</summary>
    public override PB_TN_MoveState Berth(Seat seat, int frame)
    {
        if (seat.Team != TEAM_TYPE.TEAM_1 || point == 0) return base.Berth(seat, frame);
        // Points from B through A and beyond, so that the ships return on the far side of A.
        var away = Vector2.Normalize(first.Position - second.Position);
        // Five places 60 away from A, turned by -1 to 1 in steps of 0.5. A place scores the
        // distance to the nearest other living ship, and 1000 more if the way to A is clear: a
        // clear one with a ship 40 away gets 1040 and beats a blocked one with 300. DefaultIfEmpty
        // is needed because Min throws when no other ship is afloat.
        var at = Enumerable.Range(-2, 5).Select(place => first.Position + Turned(away, place * 0.5f) * ReturnAround)
            .MaxBy(place => Fight.Seats.Where(s => s != seat && !s.Body.IsDead()).Select(s => Vector2.Distance(s.Body.GetPos(), place)).DefaultIfEmpty(0).Min() + (Robots.Chart.Of(Fight.Map).IsClear(place, first.Position) ? 1000 : 0));
        // The bow points to B, where the ship has to go next.
        return Casualties.Pose(at, AngleTo(second.Position - at));
    }

    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Where.Position, Where.Radius);
    /// <summary>
    /// Team 1 can win only by taking B, which Judge settles itself; when the time is over the
    /// defenders have held.
    /// </summary>
    public override TEAM_TYPE WinnerAtTheEnd() => TEAM_TYPE.TEAM_2;
    /// <summary>
    /// Both points make one scale of 480: A taken and 120 on B is 360, which gives 74. The loser
    /// stays below 100.
    /// </summary>
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => winner == TEAM_TYPE.TEAM_1 ? (100u, 0u) : ((uint)((point * Full + progress) * 99L / (2 * Full)), 100u);

    public override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_AssaultPoint
    {
        frame = (uint)frame, id = Id, lock_frames = locked, state = state, left_frames = left, cur_progress = progress, assault_vel = speed, team1_player_cnt = attackers,
        rope_full_frames = RopeFrames, rope_curr_frames = ropeLeft, rope_locked = isRopeHeld, cur_point = point,
        min_progress = floor, max_progress = Full, phase_frames = Phase, pos_x = Where.Position.X, pos_y = Where.Position.Y, radian = Where.Radius,
    });

    protected override bool Judge(int frame)
    {
        if (Known is not { } known) return false;
        var before = (state, speed, attackers, isRopeHeld, point);
        (progress, locked, left, ropeLeft) = (known.curProgress, known.lockFrames, known.leftFrames, known.ropeCurFrames);
        // The start of the current phase by whole division: 170 / 80 * 80 is 160. It goes out as
        // min_progress.
        floor = progress / Phase * Phase;
        if (locked > 0) return false;
        attackers = Count(TEAM_TYPE.TEAM_1, Where.Position, Where.Radius, attacks: true);
        // One attacker moves the count by 1, three or more by 3, and a single defender stops them.
        // Without attackers it falls by 1 at once, with no delay as the payload has.
        var defenders = Count(TEAM_TYPE.TEAM_2, Where.Position, Where.Radius, attacks: false);
        (state, speed) = (attackers > 0, defenders > 0) switch
        {
            (true, true) => (ASSAULT_STATE.ASSAULT_STATE_BOTH, 0),
            (true, false) => (ASSAULT_STATE.ASSAULT_STATE_TEAM1, Math.Min(3, attackers)),
            (false, true) => (ASSAULT_STATE.ASSAULT_STATE_TEAM2, -1),
            _ => (ASSAULT_STATE.ASSAULT_STATE_NONE, -1),
        };
        // Taking the point comes before the clock, so that a count filled in the last frame is not
        // lost.
        if (progress >= Full) Take();
        else if (left <= 0 && RopeIsOut(attackers > 0, RopeFrames, ref ropeLeft, ref isRopeHeld)) Fight.Finish(TEAM_TYPE.TEAM_2);
        return before != (state, speed, attackers, isRopeHeld, point);
    }

    void Take()
    {
        // Taking B ends the battle. Taking A starts over at B: progress and rope from nothing, a
        // lock of 100, and the time saved is kept, so 400 left becomes 1700. The rope counts as
        // held again, as at the start.
        if (point == 1)
        {
            Fight.Finish(TEAM_TYPE.TEAM_1);
            return;
        }
        (point, progress, floor, speed, locked, left, ropeLeft, isRopeHeld) = (1, 0, 0, 0, SecondLock, left + MoreTime, 0, true);
        // Set by hand, because Judge returns early during a lock and would leave the old state
        // standing.
        state = ASSAULT_STATE.ASSAULT_STATE_LOCK;
    }
}

/// <summary>Each team has an airport; the one that loses its own loses the battle.</summary>
sealed class Airports(Fight fight) : ModeRules(fight)
{
    /// <summary>
    /// The airports' own numbers also stand for the shooter where no seat fired.
    /// </summary>
    const uint Id = 100, Airport1 = 101, Airport2 = 102;
    const int Points = 450_000, Repair = 1500, LaunchFrames = 300, Flight = 3;
    const float BombPoints = 3500, LongestFlight = 450;

    /// <summary>What has struck since the last record.</summary>
    float hurt1, hurt2;
    int points1 = Points, points2 = Points;

    AirportModeObj? Known => Fight.World.GetAirportModeObj();
    readonly MapPlace place1 = Place(fight, "airport1"), place2 = Place(fight, "airport2");
    MapPlace Of(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? place1 : place2;

    public override int TotalFrames => 3000;
    /// <summary>
    /// Each team is sent to the other's airport.
    /// </summary>
    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Of(Against(team)).Position, 200);
    public override Vector2? Structure(TEAM_TYPE team) => Of(Against(team)).Position;
    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(points1, points2);
    /// <summary>
    /// A negative number would turn into a huge one as uint, hence the floor at 0.
    /// </summary>
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => ((uint)Math.Max(0, points1), (uint)Math.Max(0, points2));

    public override Decision? Make(int frame)
    {
        var (one, two) = (place1, place2);
        return Decision.Of(new PB_TN_SC_Airport
        {
            frame = (uint)frame, id = Id, cur_frame = frame - 1, max_frame = TotalFrames, max_hp = Points, radian = AirportObj.HIT_CIRCLE, repair = Repair,
            team1_id = Airport1, team1_pos_x = one.Position.X, team1_pos_y = one.Position.Y, team1_ang = AngleTo(-one.Position), team1_hp = points1,
            team2_id = Airport2, team2_pos_x = two.Position.X, team2_pos_y = two.Position.Y, team2_ang = AngleTo(-two.Position), team2_hp = points2,
        });
    }

    protected override bool Judge(int frame)
    {
        // The shared airports mend themselves, so the points are theirs less what has struck.
        if (Known is { } known)
            (points1, points2) = (Math.Max(0, known.team1Airport.hp - (int)hurt1), Math.Max(0, known.team2Airport.hp - (int)hurt2));
        // Asked before the sums are cleared. Mending alone is no change and waits for the next
        // repeat; a hit is told at once, which is what carries the lowered points onward so that
        // the sums can start again from 0.
        var changed = hurt1 + hurt2 > 0;
        (hurt1, hurt2) = (0, 0);
        if (frame % LaunchFrames == 0)
        {
            Launch(TEAM_TYPE.TEAM_1, Airport1);
            Launch(TEAM_TYPE.TEAM_2, Airport2);
        }
        // If both airports fall in the same frame, it is 0 to 0 and a draw.
        if (points1 <= 0 || points2 <= 0) Fight.Finish(WinnerAtTheEnd());
        return changed;
    }

    void Launch(TEAM_TYPE team, uint airport)
    {
        var from = Of(team).Position;
        // The nearest living enemy at the surface, taken where its present velocity times 8 would
        // bring it, if that is less than 450 away; otherwise the enemy's airport. The cast to
        // Vector2? matters: without it an empty list would give the origin and not null, and the
        // airport would never be chosen.
        var target = Fight.Seats.Where(s => s.Team != team && !s.Body.IsDead() && !s.Body.IsSubmerged).Select(static s => s.Body.GetPos() + s.Body.box2d.GetLinearVelocity() * 8)
            .Where(at => Vector2.Distance(at, from) < LongestFlight).OrderBy(at => Vector2.Distance(at, from)).Cast<Vector2?>().FirstOrDefault() ?? Of(Against(team)).Position;
        // At a mark 200 away they turn at 230.
        var way = target - from;
        // They turn beyond their mark, so that it lies on the way out.
        Fight.Squadrons.Send(null, team, airport, from, from + way * 1.15f, 1, Flight, BombPoints);
    }

    /// <summary>
    /// A team's own airport is no target for it, and without the mode's object nothing is.
    /// </summary>
    public override bool IsStructure(TEAM_TYPE team, Vector2 at) => Known?.AirportAt(at) is { } airport && airport.team != team;

    public override void Strike(TEAM_TYPE team, Seat? by, Vector2 at, GUN_TYPE type, float points, int frame)
    {
        // Hurt runs as an argument of Add, so the same call books the damage and reports the hit.
        // A bomb with no seat behind it is put down to its team's own airport.
        if (IsStructure(team, at)) Fight.Gunnery.Add(by?.Id ?? (team == TEAM_TYPE.TEAM_1 ? Airport1 : Airport2), at, type, frame, Hurt(Against(team), by, type, points));
    }

    public override PB_TN_SC_HittedPlayer? StrikeStructure(Seat by, object? struck, GUN_TYPE type, float points, int frame) =>
        struck is AirportObj airport && airport.team != by.Team ? Hurt(airport.team, by, type, points) : null;

    /// <summary>
    /// Only gathers the damage; the points themselves fall at the next Judge.
    /// </summary>
    PB_TN_SC_HittedPlayer Hurt(TEAM_TYPE owner, Seat? by, GUN_TYPE type, float points)
    {
        if (owner == TEAM_TYPE.TEAM_1) hurt1 += points;
        else hurt2 += points;
        // Launched by an airport, a strike credits nobody. For a player 6000 points bring 15 for
        // capture and 4 experience.
        if (by != null)
        {
            by.Tally.Capture += points / 400;
            by.Tally.Experience += points / 1500;
        }
        return new() { hitted_player_id = owner == TEAM_TYPE.TEAM_1 ? Airport1 : Airport2, hitted_point = (uint)points, max_point = Points, type = type };
    }

    public override uint? AirGuns(TEAM_TYPE team, Vector2 at, float reach)
    {
        var other = Against(team);
        // Half the airport's hit circle is added, so the guns reach out from the airport's area
        // and not only from its centre.
        return Vector2.Distance(Of(other).Position, at) < reach + AirportObj.HIT_CIRCLE / 2 ? other == TEAM_TYPE.TEAM_1 ? Airport1 : Airport2 : null;
    }
}
