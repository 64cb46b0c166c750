using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle.Robots;

/// <summary>Finds captains for the seats that no player has.</summary>
static class Roster
{
    const int NewcomerWins = 5;

    static readonly string[] names =
    [
        "Ines_K", "Ostrander", "Bram", "sable9", "Halvard", "Mirela", "TideRunner", "Quill", "Okonkwo", "Petrel7", "Lindqvist", "Marisol",
        "Grey Fulmar", "Tamsin", "Yusuf_B", "Corvid", "Anneke", "Deepwater", "Rourke", "Saoirse", "Vesper", "Kestrel", "Dimitra",
        "Northing", "Wren", "Ferrol", "Isolde", "Takumi", "Bowline", "Rafaela", "Jorund", "Skerry",
    ];
    static readonly string[] countries = ["SE", "NO", "NL", "PL", "IT", "ES", "JP", "BR", "US", "GB", "KR", "FR"];
    static readonly ROBOT_TYPE[] roles =
        [ROBOT_TYPE.ROBOT_STRATEGIST, ROBOT_TYPE.ROBOT_KILLER, ROBOT_TYPE.ROBOT_STRATEGIST, ROBOT_TYPE.ROBOT_SWARM, ROBOT_TYPE.ROBOT_KILLER];

    /// <summary>All seats of a battle, the players' first in their teams, with the ships that they sail as things stand.</summary>
    public static List<Seat> Fill(BattleOrder order, GAME_MODE mode, Random random)
    {
        var seats = new List<Seat>();
        var spare = names.OrderBy(_ => random.Next()).ToList();
        var perSide = mode == GAME_MODE.GM_Guide ? 1 : GameConfig.SeatsOfSide;
        // Sides alternate, so that the numbers of both run alike.
        for (var place = 0; place < perSide; place++)
            foreach (var team in (TEAM_TYPE[])[TEAM_TYPE.TEAM_1, TEAM_TYPE.TEAM_2])
            {
                var captain = order.Captains.Where(c => c.Team == (int)team).ElementAtOrDefault(place);
                var known = order.Captains.Concat(order.Mates).Where(c => c.Team == (int)team).ElementAtOrDefault(place);
                var user = known == null ? Invent(spare, order, random) : User(known);
                var seat = new Seat((uint)seats.Count + 1, team, captain, user) { Account = known?.Id ?? "" };
                if (captain != null) seat.Choose(Current(captain));
                seats.Add(seat);
            }
        Arm(seats, random);
        return seats;
    }

    /// <summary>
    /// Draws the robots' ships, the same kinds for both sides: opposite a player the player's own, elsewhere a match for the best
    /// that any player sails. No kind comes twice while there are others.
    /// </summary>
    public static void Arm(IReadOnlyList<Seat> seats, Random random)
    {
        var chosen = seats.Where(static s => s.Captain != null).Select(static s => s.Choice).ToList();
        var (level, quality) = (chosen.Max(static c => c.Level), chosen.Max(static c => Rules.Quality(c.ShipId)));
        var matches = Enumerable.Range(0, ShipDB.LobbyShips).Where(id => Math.Abs(Rules.Quality(id) - quality) <= 1);
        var kinds = matches.OrderBy(id => chosen.Exists(c => c.ShipId == id)).ThenBy(_ => random.Next()).ToList();
        var drawn = 0;
        // Sides alternate.
        foreach (var rivals in seats.Chunk(2))
        {
            var own = Array.Find(rivals, static s => s.Captain != null)?.Choice;
            var kind = own?.ShipId ?? kinds[drawn++ % kinds.Count];
            var strength = Math.Clamp(own?.Level ?? level, 1, ShipDB.pros[kind].hp.Count - 1);
            foreach (var robot in rivals.Where(static s => s.Captain == null)) robot.Choose(new(kind, strength, 0, []));
        }
    }

    /// <summary>Gives every seat somebody to steer it, who also takes over when a player leaves.</summary>
    public static void Man(Fight fight, BattleOrder order, GAME_MODE mode)
    {
        var players = order.Captains.Select(static c => c.Team).Distinct().ToList();
        // Where players meet players nobody is helped. Otherwise newcomers meet recruits; and where there is more to do than to sink
        // ships, which takes mates who understand each other, the others meet a crew that can be beaten. Friends do understand each
        // other, and would always win: each who comes along brings a good captain on the other side.
        var isFair = players.Count > 1 || order.Kind != BattleKind.Normal;
        var isNew = !isFair && order.Captains.Max(static c => c.Wins) < NewcomerWins;
        foreach (var seat in fight.Seats)
        {
            var (isEnemy, place) = (!players.Contains((int)seat.Team), (int)(seat.Id - 1) / 2);
            seat.Pilot = new(fight, seat, roles[place % roles.Length], isFair || !isEnemy ? Skill.Regular : SkillAgainst(place));
            if (mode == GAME_MODE.GM_Guide) seat.Pilot.MayMove = seat.Pilot.MayFire = false;
        }

        Skill SkillAgainst(int place)
        {
            if (isNew) return Skill.Recruit;
            if (mode == GAME_MODE.GM_Teamdeath) return Skill.Regular;
            return place > 0 && place < order.Captains.Count ? Skill.Seasoned : Skill.Beatable;
        }
    }

    static CaptainShip Current(BattleCaptain captain) => captain.Ships.FirstOrDefault(s => s.ShipId == captain.CurrentShip) ?? captain.Ships[0];

    static PB_TN_SC_UserData Invent(List<string> spare, BattleOrder order, Random random)
    {
        var name = spare[^1];
        spare.RemoveAt(spare.Count - 1);
        var (level, trophies) = (order.Captains.Max(static c => c.Level), order.Captains.Max(static c => c.Trophies));
        return new()
        {
            nickname = name, country = countries[random.Next(countries.Length)], arena_level = (uint)order.Arena,
            level = Math.Max(1, level + random.Next(-1, 2)), trophy = Math.Max(0, trophies + random.Next(-60, 60)),
        };
    }

    static PB_TN_SC_UserData User(BattleCaptain c) => new()
    {
        nickname = c.Name, country = c.Region, legion_name = c.ClanName, is_vip = c.IsVip,
        level = c.Level, trophy = c.Trophies, arena_level = (uint)c.Arena,
    };
}
