using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Who may do what in a clan.</summary>
public sealed class RankTests : SocialTest
{
    /// <summary>From the lowest up.</summary>
    static readonly int[] ranks = [ClanRank.Recruit, ClanRank.Regular, ClanRank.Veteran, ClanRank.ViceCommander, ClanRank.Commander];

    string own = "", rival = "";

    Clan Clan => harbour.World.Clans.Find(own)!;

    async Task<(Captain Officer, Captain Other)> Found()
    {
        var (officer, other, stranger) = (await Officer("a"), await Officer("b"), await Officer("c"));
        foreach (var founder in new[] { officer, stranger }) harbour.Grant(founder, static p => (p.score, p.gem) = (Rules.ChallengeTrophies, 100_000));
        own = await harbour.Found(officer, "North Star");
        rival = await harbour.Found(stranger, "Red Lead");
        return (officer, other);
    }

    void Rank(Captain captain, int job) => harbour.Change(() =>
    {
        var account = harbour.World.Accounts.Open(captain.Id)!;
        var clan = harbour.World.Clans.Open(own)!;
        if (account.player.clan == "") ClanMembers.Enter(harbour.World, clan, account, job);
        clan.members[captain.Id].job = account.player.job = job;
    });

    /// <summary>For each rank, the members that it may do this to, and what becomes of them.</summary>
    [Theory]
    [InlineData("promoteMember", 1, "", "", "", "01", "012")]
    [InlineData("demoteMember", -1, "", "", "", "12", "123")]
    [InlineData("promoteToLeader", 1, "", "", "", "", "3")]
    [InlineData("kickMember", null, "", "", "", "0", "0")]
    public async Task Each_rank_lifts_lowers_and_sends_away_whom_it_may_and_nobody_else(string deed, int? step, params string[] may)
    {
        var (officer, other) = await Found();
        for (var rank = 0; rank < ranks.Length; rank++)
            for (var member = 0; member < ranks.Length; member++)
            {
                Rank(officer, ranks[rank]);
                Rank(other, ranks[member]);
                harbour.World.ClockOffset += 60;
                var isDone = (await officer.Do(deed, deed == "kickMember" ? [other.Id, false] : [other.Id])).Succeeded();
                Assert.Equal((rank, member, may[rank].Contains($"{member}")), (rank, member, isDone));
                var job = !isDone ? ranks[member] : step == null ? -1 : ranks[member + step.Value];
                Assert.Equal((rank, member, job), (rank, member, Kept(other).job));
            }
    }

    [Fact]
    public async Task Each_rank_answers_guests_and_rivals_and_changes_the_clan_as_it_may()
    {
        var (officer, guest) = await Found();
        void Ask(bool isRival) => harbour.Change(() =>
        {
            var clan = harbour.World.Clans.Open(own)!;
            if (isRival) clan.asks.Add(new() { idx = 1, from = rival, isChallenge = true, ts = harbour.World.Now });
            else ClanMembers.AskToJoin(harbour.World, clan, Kept(guest));
        });
        var deeds = new (int From, string Command, Func<object?[]> With)[]
        {
            (2, "confirmClan", () => { Ask(isRival: false); return [guest.Id, own, Clan.asks[^1].idx, false, false]; }),
            (3, "confirmChallenge", () => { Ask(isRival: true); return [rival, 1, false, false]; }),
            (3, "requestChallenge", () => { harbour.Change(() => harbour.World.Clans.Open(rival)!.asks.Clear()); return [rival]; }),
            (3, "removeChallenge", () => [rival]),
            (3, "editClan", () => ["North Star", "", "SE", "SE", "North Star", 0, 2, 0]),
            (3, "listLegionBlacklist", () => [own]),
            (3, "removeFromLegionBlacklist", () => [guest.Id]),
            (3, "listChallengeBlacklist", () => [own]),
            (3, "removeFromChallengeBlacklist", () => [rival]),
        };
        for (var rank = 0; rank < ranks.Length; rank++)
            foreach (var (from, command, with) in deeds)
            {
                Rank(officer, ranks[rank]);
                harbour.World.ClockOffset += 60;
                Assert.Equal((command, rank, rank >= from), (command, rank, (await officer.Do(command, with())).Succeeded()));
            }
    }
}
