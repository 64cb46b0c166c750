using System.Globalization;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using static Tessarn.Shared.Protocol.Records.GAME_RESULT;

namespace Tessarn.Harbour.Lobby;

/// <summary>What a battle brings its captains, and what the game is told of it.</summary>
static class Results
{
    const int MvpTrophies = 5, DrawTrophies = 5, TrainingBattles = 3, ReplaysKept = 20;
    /// <summary>Recordings once stood in the store, as texts.</summary>
    const string FormerKind = "replay";
    /// <summary>The chests of victories, by quality, over and over.</summary>
    static readonly int[] chestCycle = [0, 0, 1, 0, 1, 0, 2, 0, 1, 0, 1, 0, 3, 0, 1, 0, 2, 0, 1, 4];

    public static void Apply(World world, BattleOrder order, BattleOutcome outcome)
    {
        foreach (var captain in outcome.Captains)
            if (order.Captains.Any(c => c.Id == captain.Id) && world.Accounts.Open(captain.Id) is { } account)
            {
                Apply(world, account, order, outcome, captain);
                if (captain.Replay != null) List(world, account, order, outcome);
            }
    }

    /// <summary>How a battle ended for a side.</summary>
    public static GAME_RESULT EndFor(int team, BattleOutcome outcome) =>
        outcome.Winner == 0 ? GAME_DRAW : outcome.Winner == team ? GAME_WIN : GAME_LOSS;

    static void Apply(World world, Account account, BattleOrder order, BattleOutcome outcome, CaptainOutcome captain)
    {
        Day.Turn(world, account);
        var p = account.player;
        // A training that was left begins anew; any other battle that was left is lost, and pays nothing.
        if (!captain.HasStayed && p.IsNewcomer) return;
        var end = captain.HasStayed ? EndFor(captain.Team, outcome) : GAME_LOSS;
        var isWon = end == GAME_WIN;
        var last = account.lastBattle = new LastBattle
        {
            mode = order.Mode, map = order.Map, isCustom = order.Kind is BattleKind.Custom or BattleKind.Challenge,
            win = (int)end, seconds = outcome.Seconds,
            team = captain.Team, shipId = captain.ShipId, shipLevel = captain.ShipLevel,
            kill = captain.Kills, mvp = captain.IsMvp, mvpScore = captain.MvpScore,
        };
        // The ship and the deck that were chosen for a battle stay chosen; no other command sets them.
        if (p.dock.ships.ElementAtOrDefault(captain.ShipId) is { level: > 0 } ship)
        {
            p.dock.current = captain.ShipId;
            if (captain.Deck >= 0 && captain.Deck < p.crew.decks.Count) ship.deckIdx = captain.Deck;
        }
        if (last.isCustom) return;

        ClanMembers.Fought(world, p, isWon);
        Count(account, order.Kind, captain, isWon);
        if (isWon) WinChest(world, account, captain.IsMvp);
        Rank(world, account, last, end, captain.IsMvp);
        if (captain.HasStayed && p.daily.battleReward > 0) Pay(p, last, captain, isWon);
        Advance(p.passport, captain.Kills);
    }

    /// <summary>A victory brings a chest, if there is a place for it.</summary>
    static void WinChest(World world, Account account, bool isMvp)
    {
        var p = account.player;
        var place = p.bonus.chests.FindIndex(static chest => chest.empty);
        if (place < 0) return;
        var quality = chestCycle[account.chestsWon++ % chestCycle.Length];
        p.bonus.chests[place] = new Chest { quality = quality, arena = p.arena, mvp = isMvp, festival = Seasons.Festival(world.Now) };
    }

    /// <summary>Gold for one of the battles that are paid in a day.</summary>
    static void Pay(Player p, LastBattle last, CaptainOutcome captain, bool isWon)
    {
        var gold = 40 + 12 * p.arena + 10 * captain.Kills + 5 * captain.Assists;
        p.EarnGold(isWon ? gold * 3 / 2 : gold);
        p.daily.battleReward--;
        last.paid = true;
    }

    static void Advance(PassInfo pass, int kills)
    {
        pass.level_progress += kills;
        while (pass.level_progress >= pass.kills_per_level && pass.passport_level < pass.claims.Count - 1)
        {
            pass.passport_level++;
            pass.level_progress -= pass.kills_per_level;
        }
    }

    static void Count(Account account, BattleKind kind, CaptainOutcome captain, bool isWon)
    {
        var (career, today) = (account.player.statistic, account.player.daily.statistic);
        career.games++;
        career.kill += captain.Kills;
        today.battle++;
        today.kill += captain.Kills;
        today.assist += captain.Assists;
        if (kind == BattleKind.Team) today.teamBattle++;
        if (captain.IsMvp)
        {
            career.mvp++;
            today.mvp++;
        }
        if (!isWon) return;
        career.win++;
        today.win++;
        account.league.wins++;
        if (kind == BattleKind.Team) today.teamWin++;
    }

    static int Lost(int league) => Math.Min(4 + league, 25);

    /// <summary>
    /// A victory brings more than a defeat takes, so that all get on. On the last steps to the top the lead melts away, and from there
    /// on only those rise who win more often than they lose.
    /// </summary>
    static int Won(int league)
    {
        const int Lead = 26, Step = 6, Top = 20;
        return Lost(league) + Math.Clamp(Step * (Top - league), 0, Lead);
    }

    static void Rank(World world, Account account, LastBattle last, GAME_RESULT end, bool mvp)
    {
        var p = account.player;
        var before = p.score;
        p.score = Math.Max(0, p.score + end switch
        {
            GAME_WIN => Won(p.arena) + (mvp ? MvpTrophies : 0),
            GAME_LOSS => -Lost(p.arena),
            _ => DrawTrophies,
        });
        if (p.arena == 0)
        {
            // Three battles of training, whatever their end, then the first league.
            p.score = Math.Max(p.score, before);
            if (++p.level < TrainingBattles) p.score = Math.Min(p.score, GameDB.gameBase.ARENA.ARENA_LEVEL[0] - 1);
            else p.score = Math.Max(p.score, GameDB.gameBase.ARENA.ARENA_LEVEL[0]);
        }
        last.trophies = p.score - before;
        if (p.level >= TrainingBattles || p.arena > 0) p.arena = Rules.ArenaOf(p.score);
        (p.statistic.score, p.statistic.arena) = (Math.Max(p.statistic.score, p.score), Math.Max(p.statistic.arena, p.arena));
        if (p.arena == 0) return;
        // Trophies decide the league after each battle, not only at the season's end.
        if (account.league.level == 0) account.league.endTime = Seasons.WeekEnd(world.Now);
        account.league.level = p.arena;
    }

    /// <summary>Keeps what the players have seen. It needs nothing of the lobby, and takes longer than a command may.</summary>
    public static void Record(World world, BattleOutcome outcome)
    {
        foreach (var captain in outcome.Captains)
            if (captain is { Id: not "", Replay: { } frames }) world.Recordings.Keep(captain.Id, outcome.BattleId, frames);
    }

    static void List(World world, Account account, BattleOrder order, BattleOutcome outcome)
    {
        account.replays.Insert(0, new Replay
        {
            battleId = outcome.BattleId, timestamp = world.Now, map = order.Map, gameMode = order.Mode,
            winner = outcome.Winner, team1 = Side(outcome, 1), team2 = Side(outcome, 2),
        });
        KeepNewest(world, account, ReplaysKept);
    }

    /// <summary>Lets the older recordings go.</summary>
    public static void KeepNewest(World world, Account account, int count)
    {
        foreach (var old in account.replays.Skip(count).ToList())
        {
            account.replays.Remove(old);
            world.Afterwards(() => world.Recordings.Forget(account.Id, old.battleId));
            world.Keep(FormerKind, $"{account.Id} {old.battleId}", null);
        }
    }

    static ReplayTeam Side(BattleOutcome outcome, int team)
    {
        var captains = outcome.Captains.Where(c => c.Team == team).ToList();
        return new ReplayTeam
        {
            name = captains.Select(static c => c.ClanName).FirstOrDefault(static n => n != "") ?? "",
            region = captains.FirstOrDefault()?.Region ?? "",
            players = captains.ConvertAll(static c => new ReplayPlayer
            {
                name = c.Name, region = c.Region, shipId = c.ShipId, shipLevel = c.ShipLevel, partsLvl = [.. c.Active.Select(static a => a ? 1 : 0)],
            }),
        };
    }

    /// <summary>The same answer as often as it is asked, until the next battle.</summary>
    public static RefreshInfoRes Last(Request r)
    {
        if (r.Account.lastBattle is not { } last) return new() { empty = true };
        var p = r.Me;
        var answer = new RefreshInfoRes
        {
            gameMode = last.mode, map_id = last.map, isCustom = last.isCustom, battle_secs = last.seconds, win = last.win, rank = last.trophies,
            team = last.team, ship_id = last.shipId, ship_level = last.shipLevel, kill = last.kill, mvp = last.mvp, mvp_score = last.mvpScore,
            dock = p.dock, gold = p.gold, level = p.level, score = p.score, arena = p.arena, crystal = p.crystal,
        };
        if (last.isCustom) return answer;
        answer.bonus = p.bonus;
        answer.statistic = p.statistic;
        answer.item = p.item;
        answer.passport = p.passport;
        answer.finishedQuest = [];
        // The game shows no gold once the day's paid battles are used up. The last of them must still show its own.
        answer.daily = last.paid ? p.daily with { battleReward = Math.Max(1, p.daily.battleReward) } : p.daily;
        return answer;
    }

    public static ListReplaysRes Replays(Request r)
    {
        const int pageSize = 10;
        var page = Math.Max(0, r.Int("pageIdx"));
        return new()
        {
            replays = r.Account.replays.Skip(page * pageSize).Take(pageSize).ToList(), pageIdx = page, pageSize = pageSize,
            listVersion = r.Account.replays.FirstOrDefault()?.timestamp.ToString(CultureInfo.InvariantCulture) ?? "",
        };
    }

    public static ReplayContentRes Replay(Request r)
    {
        var battle = r.Account.replays.Find(known => known.battleId == r.Text("battleId"))?.battleId;
        Refusal.Unless(battle != null);
        var recording = r.World.Recordings.Find(r.Me.id, battle);
        var frames = recording != null ? Convert.ToBase64String(recording) : r.World.Fetch(FormerKind, $"{r.Me.id} {battle}");
        Refusal.Unless(frames != null);
        return new() { replayContent = frames };
    }
}
