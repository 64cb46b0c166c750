using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Pass;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The season's pass and the VIP's day, played by pressing buttons.</summary>
public sealed class PassTests : LobbyTest
{
    const string Pass = "PopPass(Clone)", Vip = "PopVIP(Clone)";
    const string Cards = Pass + "/SpriteBg/PassContent/ScrollReward/GridReward/";
    /// <summary>How long the pass is, and the rows in which it gives something else than gold.</summary>
    const int Length = 45, Chest = 3, Diamonds = 12;

    PassPop Popup => game.Stage.FindAny<PassPop>()!;
    PassCard Card(int row) => Popup.gridReward.Transform.GetChild(row).Object.Get<PassCard>()!;
    int FirstInView => (int)MathF.Round(Popup.scrollReward.Position / Popup.gridReward.CellWidth);

    /// <summary>Opens a pass of 45 rows, in turn for everybody, for owners of the gold pass and of the diamond pass.</summary>
    /// <param name="claimed">So many rows have been claimed, from the first.</param>
    void OpenPass(int level, int progress, int claimed, bool gold = true, bool diamond = true)
    {
        EnterAs("regular");
        PassDB.passRewards = [.. Enumerable.Range(0, Length).Select(static row => row switch
        {
            Chest => new PassReward { pass = row % 3, reward = "chest0", reward_cnt = 1 },
            Diamonds => new PassReward { pass = row % 3, reward = "diamond", reward_cnt = 15 },
            _ => new PassReward { pass = row % 3, reward = "gold", reward_cnt = 100 * (row + 1) },
        })];
        Both(p =>
        {
            (p.passport.passport_level, p.passport.level_progress, p.passport.gold_pass, p.passport.diamond_pass) = (level, progress, gold, diamond);
            p.passport.claims = [.. Enumerable.Range(0, Length).Select(row => row < claimed)];
        });
        // Once a second the home tab looks whether there is something to claim.
        game.Play(1.1f);
        Tap("ItemPass/BtnClaim");
    }

    [Fact]
    public void What_can_be_claimed_next_stands_second_and_pays_once()
    {
        OpenPass(level: Diamonds, progress: 7, claimed: Diamonds);
        Assert.Equal(Diamonds - 1, FirstInView);
        var gems = Me.gem;
        Tap($"{Cards}{Diamonds}/BtnClaim", 3);
        Assert.Equal(gems + PassDB.passRewards[Diamonds].reward_cnt, Me.gem);
        Assert.Equal(Me.gem, Counted.Gems);
        Assert.Equal((true, 1), (Me.passport.claims[Diamonds], Asked("passportClaim")));
        Assert.Equal((true, false), (Card(Diamonds).spriteOK.Active, Card(Diamonds).btnClaim.Object.Active));
        // Nothing is left: on the home tab stands how far he is.
        Shows("ItemPass", "BtnClaim - | LabelLevel 13 | LabelProgress 7/10");
    }

    [Theory]
    [InlineData(0, 0, 0, 0, "1", "0/10"), InlineData(5, 2, 2, 1, "6", "2/10"), InlineData(44, 0, 43, 39, "45", "Complete")]
    public void The_list_never_runs_past_its_ends(int level, int progress, int claimed, int first, string place, string done)
    {
        OpenPass(level, progress, claimed);
        Shows(Pass, $"ItemLevel/LabelLevel {place} | ItemLevel/LabelProgress {done}");
        Assert.Equal((first, level == Length - 1 ? 1 : progress / 10f), (FirstInView, Popup.itemLevel.Child<Sprite>("SpritePF").FillAmount));
        Assert.True(Popup.scrollReward.Position <= Popup.scrollReward.Range);
    }

    [Fact]
    public void The_way_through_the_season_ends_where_the_kills_stand()
    {
        OpenPass(level: 2, progress: 7, claimed: 0, diamond: false);
        Both(static p => p.passport.next_ts = GameTime.getTime() + 3 * 86400 + 5 * 3600 + 600);
        game.Play(0.1f);
        Shows(Pass, "LabelTime Season ends in: 3d 5h | ItemLevel/LabelLevel 3 | ItemLevel/LabelProgress 7/10");
        Assert.Equal(0.7f, Popup.itemLevel.Child<Sprite>("SpritePF").FillAmount);
        Popup.gridReward.Transform.Children.Shows("LabelLevel | LabelNum | LabelFree | SpritePT", PassDB.passRewards.Select(static (reward, row) =>
        {
            var count = reward.reward_cnt > 1 ? $"{reward.reward_cnt:#,0}" : "";
            var track = reward.pass == 0 ? "Free Pass | " : $"- | Icon_Pass_{reward.pass}";
            return $"{row + 1} | {count} | {track}";
        }));
        // Half of the way to the next card lies on either: seven tenths fill the first half, and two fifths of the second.
        Assert.Equal((1, 1), (Card(2).spriteLF.FillAmount, Card(2).spriteRF.FillAmount));
        Assert.Equal((0.4f, 0), (MathF.Round(Card(3).spriteLF.FillAmount, 3), Card(3).spriteRF.FillAmount));
        // Reached, but on a track that the player doesn't own; one that is still ahead; and one that is both.
        Assert.Equal((true, false), (Card(2).spriteLock.Object.Active, Card(2).btnClaim.Object.Active));
        foreach (var (row, way) in new[] { (2, "A gift code brings the pass"), (3, "Sink more ships"), (5, "A gift code brings the pass") })
        {
            Tap($"{Cards}{row}/SpriteLock", 0.2f);
            Assert.StartsWith(way, Warning!, StringComparison.Ordinal);
        }
        Assert.Equal(0, Asked("passportClaim"));
    }

    [Fact]
    public void A_chest_opens_over_the_pass()
    {
        OpenPass(level: Chest, progress: 0, claimed: Chest);
        Tap($"{Cards}{Chest}/BtnClaim");
        Assert.NotNull(Find("PopOpenChest(Clone)"));
        Assert.True(OpenChestPop.isOpen && Card(Chest).spriteOK.Active);
        for (var thing = 0; thing < 20 && Find("PopOpenChest(Clone)") != null; thing++) Tap("PopOpenChest(Clone)/BtnGo", 2);
        Assert.False(OpenChestPop.isOpen);
        Assert.Equal(Me.gold, Counted.Gold);
        Assert.NotNull(Find(Pass));
    }

    [Fact]
    public void A_refused_chest_leaves_the_way_to_battle_free()
    {
        OpenPass(level: Chest, progress: 0, claimed: Chest);
        OnServer(static p => p.passport.claims[Chest] = true);
        Tap($"{Cards}{Chest}/BtnClaim");
        Assert.Equal(1, Asked("passportClaim"));
        Assert.False(OpenChestPop.isOpen);
        Assert.Equal((false, true), (Me.passport.claims[Chest], Card(Chest).btnClaim.Object.Active));
    }

    [Fact]
    public void A_new_season_begins_under_the_open_popup()
    {
        OpenPass(level: 20, progress: 4, claimed: 20);
        Both(static p => p.passport.next_ts = GameTime.getTime() - 100);
        game.Play(3);
        Assert.Equal((0, 0), (Me.passport.passport_level, FirstInView));
        Shows(Pass, "ItemLevel/LabelLevel 1 | ItemLevel/LabelProgress 0/10");
        Assert.True(Card(0).btnClaim.Object.Active && Card(19).spriteLock.Object.Active);
    }

    [Fact]
    public void A_VIP_claims_diamonds_once_a_day()
    {
        OpenTab("vip", "ItemVIP/BtnVIP", static p => p.extData.vip!.expire_ts = GameTime.getTime() + 12 * 86400 + 7 * 3600 + 600);
        Shows(Vip, $"LabelDA {ShipOutsideDB.shipOutside!.vipRule.daily_diamond} diamonds every day | SpriteTime/LabelTime 12d 7h");
        Assert.Equal(1, Mark("ItemVIP/BtnVIP"));
        var gems = Me.gem;
        Tap(Vip + "/SpriteBg/ItemOwn/BtnClaim", 3);
        Assert.Equal(0, Mark("ItemVIP/BtnVIP"));
        Assert.Equal(gems + ShipOutsideDB.shipOutside.vipRule.daily_diamond, Me.gem);
        Assert.Equal((Me.gem, 1), (Counted.Gems, Asked("claimVipReward")));
        Assert.False(game.Hand.Find(Vip + "/SpriteBg/ItemOwn/BtnClaim").Get<BoxCollider>()!.Enabled);
        Assert.StartsWith("Next in: ", Text(Vip + "/SpriteBg/ItemOwn/ItemTime/LabelTime"));

        Both(static p => p.extData.vip!.expire_ts = GameTime.getTime() - 1);
        game.Play(0.1f);
        Shows(Vip, "ItemOwn - | SpriteTime -");
        Assert.NotEqual("-", Read(Vip, "LabelHow"));
    }

    [Fact]
    public void A_VIP_reads_how_long_he_is_one_and_when_he_gets_his_next_diamonds()
    {
        OpenTab("vip", "ItemVIP/BtnVIP", static p => p.extData.vip = new()
        {
            expire_ts = GameTime.getTime() + 2_000_000, next_ts = GameTime.getTime() + 40_000, is_claimed = true,
        });
        Shows(Vip, $"""
            LabelDA {GameDB.gameBase.VIP_RULE.daily_diamond} diamonds every day | LabelHow -
            SpriteTime/LabelTime 23d 3h | ItemTime/LabelTime Next in: 11h 6m
            """);
    }
}
