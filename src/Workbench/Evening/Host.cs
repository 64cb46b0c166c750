using System.Diagnostics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Ships;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Evening;

/// <summary>The player whose evening it is. After each step the game's account and the server's are held against each other.</summary>
/// <param name="endBattle">Nobody has ten minutes for a battle.</param>
sealed partial class Host(LaunchSettings settings, Func<HarbourServer> harbour, Action endBattle) : Guest(settings)
{
    public const string Aboard = "All aboard!";
    /// <summary>Everything of an account that both sides keep. The rest comes with a login only.</summary>
    static readonly HashSet<string> shared =
    [
        "gold", "gem", "dust", "crystal", "score", "arena", "level", "name", "region", "renameTime", "job", "clan", "clanName",
        "dock", "bonus", "daily", "item", "crew", "extData", "passport", "ach", "statistic", "reward",
    ];

    /// <summary>Tells of a step, once both accounts agree on it.</summary>
    public void Agree(string step)
    {
        var server = harbour();
        Dictionary<string, string> theirs;
        lock (server.World.Gate) theirs = Kept(server.World.Accounts.Find(Id)!.player);
        foreach (var (field, mine) in Kept(Me))
            Need(mine == theirs[field], $"{step}: the accounts differ\n  {field} here:  {mine}\n  {field} there: {theirs[field]}");
        Console.WriteLine($"{step}; {Me.gold} gold, {Me.gem} gems, {Me.dust} dust on both sides");
    }

    static Dictionary<string, string> Kept(Player player) => JSON.Fields(player)
        .Where(static field => shared.Contains(field.Key)).ToDictionary(static field => field.Key, static field => JSON.Dump(field.Value));

    /// <summary>On a new line the game is told how its parts stand. Whatever was earned in that very moment, it would miss.</summary>
    public void FindTheServersAgain()
    {
        Await(() => harbour().World.IsOnline(Id), "The push channel stays closed");
        Agree("restarted the servers");
    }

    /// <summary>The free chest, one for gems, the day's offer, gold and trade tokens.</summary>
    public void GoShopping()
    {
        const string Purchase = "PopShopPurchase(Clone)/SpriteBg/";
        var tokens = Me.extData.trade_tokens[0];
        Press("BtnShop", "ItemFC(Clone)/SpriteBg/BtnOpen");
        LookThrough();
        Press("ItemShopOC(Clone)/BtnOffer/BtnBuy", Purchase + "ItemBuyChest/BtnChest");
        LookThrough();
        Press("shop3/BtnChest", Purchase + "ItemBuyChest/BtnChest");
        LookThrough();
        Agree("bought two chests, and had the free one");
        Press("MenuGold", "ItemShopGold(Clone)/BtnGold", Purchase + "ItemBuyGold/BtnGold");
        Press("ItemShopTT(Clone)/BtnTT", Purchase + "ItemBuyTT/BtnTT", "BtnBattle");
        Need(Me.extData.trade_tokens[0] > tokens, "The trade tokens did not come");
        Agree("bought gold and trade tokens");
    }

    /// <summary>Turns all cards of the chest that has just been opened.</summary>
    void LookThrough()
    {
        const string Chest = "PopOpenChest(Clone)";
        Need(Game.Stage.Find(Chest) != null, "The chest stays shut");
        for (var presses = 0; Game.Stage.Find(Chest) != null; presses++)
        {
            Need(presses < 50, "The chest never ends");
            Press(Chest + "/BtnGo");
        }
    }

    /// <summary>Takes a ship apart and brings it to its second level again.</summary>
    public void WorkInTheDock()
    {
        // The bars come in first.
        Game.Play(2);
        Press("BtnShip");
        const int ship = 1;
        var card = ShipDB.pros[ship].name + "/SpriteBg";
        Press(card, "BtnShipReset", "PopShipReset(Clone)/SpriteBg/BtnConfirm");
        Agree("took a ship apart");
        Press(card, "PopBuild(Clone)/SpriteBg/BtnBuild");
        Agree("built it");
        const string Confirm = "PopPropUpgrade(Clone)/SpriteBg/BtnConfirm";
        for (var part = 0; part < 4; part++) Press($"GridProp/{part}/SpritePropBB", $"GridProp/{part}/SpritePropEB/BtnEnhance", Confirm);
        Press("UpgradeEffect/BtnUpgrade", Confirm);
        Need(Me.dock.ships[ship].level == 2, "The ship has stayed at its level");
        Agree("enhanced its parts and upgraded it");
        Press("BtnBackChoose");
        if (Me.useShipIds!.FindAll(static ship => BasePanel.ShipPropOverNum(ship) > 0) is [var stocked, ..]) SellExcess(stocked);
        Press("BtnBattle");
    }

    /// <summary>Sells the parts of a ship which no level takes any more. Chance decides whether chests have brought any.</summary>
    void SellExcess(int ship)
    {
        var (gold, parts) = (Me.gold, BasePanel.ShipPropOverNum(ship));
        var name = ShipOutsideDB.shipOutside!.shipsBase[ship].name;
        var card = Game.Hand.Find("GridQuality").AllBelow<ShipCell>().Single(cell => cell.Object.Name == name);
        PressIn(card.Transform.Parent!.Parent!, $"GridShip/{name}/SpriteBg");
        Press("BtnSell", "PopCrewConfirm(Clone)/SpriteBg/BtnConfirm");
        Game.Play(3);
        Need(Me.gold > gold && Game.Lobby.topInfo!.goldRecord == Me.gold, "The excess parts have brought nothing");
        Agree($"sold {parts} excess parts for {Me.gold - gold} gold");
        Press("BtnBackChoose");
    }

    /// <summary>Recruits some, puts one of the crew on deck, and lets the same one go.</summary>
    public void HireCrews()
    {
        const string Pages = "CrewModule(Clone)/Titles/GridTitle/", Claim = "PopCrewReward(Clone)/BtnConfirm";
        var before = Me.item.crew.Values.Sum();
        Press("BtnShip", "ContainerShip(Clone)/Left/ItemLeft/GridTitle/Crew", Pages + "Gain");
        Press("GridOpen/3/BtnOpen", Claim, "GridOpen/2/BtnOpen", Claim);
        var chests = GameDB.gameBase.SHOP.CREW;
        Need(Me.item.crew.Values.Sum() == before + chests[3].cnt + chests[Crew.FreeChest].cnt, "The new crew did not come");
        Agree("recruited some for diamonds and some for nothing");

        Press(Pages + "Allot", "GridGray/3");
        var chosen = Game.Hand.Find("GridSelect").Transform.GetChild(0).Name;
        Press("GridSelect/" + chosen, Pages + "Archives");
        Need(Me.crew.decks[0].crews[0] == chosen, "The deck has stayed empty");
        var card = CrewDB.crewDic[chosen];
        Agree($"put {card.name} on deck");

        Press($"GridLevel/{card.GetViewLevel()}", "GridType/Gray", "GridArchives/" + chosen);
        Press("PopCrewDeal(Clone)/SpriteBg/BtnSell", "PopCrewConfirm(Clone)/SpriteBg/BtnConfirm");
        Agree($"let {card.name} go");
        Press("PopCrewDeal(Clone)/SpriteBg/BtnClose", "BtnBattle");
    }

    public void Collect()
    {
        Press("ItemCrown/BtnCrown");
        // What can be claimed stands first.
        for (var finished = Me.daily.finish.Count; Game.Hand.Sees("GridTask/0/GetBtn"); finished++)
        {
            Press("GridTask/0/GetBtn");
            Need(Me.daily.finish.Count > finished, "A quest that is done can't be claimed");
        }
        Game.Play(3);
        Press("Reward_0/Icon", "PopTaskNew(Clone)/SpriteBg/BtnClose");
        Agree($"finished {Me.daily.finish.Count} quests and opened the chest of their points");
        Press("ItemSign/BtnSign", "PopSign(Clone)/SpriteBg/BtnGet", "PopSign(Clone)/SpriteBg/BtnClose");
        Agree("took the day's reward");
        Press("ItemAch/BtnAch", "GridAch/3/SpriteBg/ItemUnfinished/BtnAch", "PopAch(Clone)/SpriteBg/BtnClose");
        Press("MenuArena", $"ItemArenaIcon/{Me.statistic.road}/ItemReward/BtnClaim", "PopLeagueReward(Clone)/ItemTop/BtnClose");
        Agree("earned a star for a medal and a part on the trophy road");

        Press("MenuEmail", "GridMenu/Rewards", "ItemER(Clone)/BtnGet", "PopEmail(Clone)/SpriteBg/BtnClose");
        Agree("collected a reward from the mail");
        var claimed = Me.passport.claims.Count(static claim => claim);
        Press("ItemPass/BtnClaim", "GridReward/0/BtnClaim", "GridReward/1/BtnClaim", "PopPass(Clone)/SpriteBg/BtnClose");
        Press("ItemVIP/BtnVIP", "PopVIP(Clone)/SpriteBg/ItemOwn/BtnClaim", "PopVIP(Clone)/SpriteBg/BtnClose");
        Need(Me.passport.claims.Count(static claim => claim) == claimed + 2 && Me.extData.vip!.is_claimed, "Pass or VIP gave nothing");
        Agree("claimed two rewards of the pass and the VIP's diamonds");
    }

    /// <summary>A week is over: the hall has its reward.</summary>
    public void EndTheSeason()
    {
        // The bars come in first.
        Game.Play(2);
        Press("BtnGlory", "ItemChestOpen(Clone)/BtnClaim", "ItemRankUp(Clone)/BtnConfirm", "BtnBattle");
        Agree("fetched the season's reward");
    }

    /// <summary>
    /// Chat, a gift of parts, a room and a battle with the second player; nothing may take them longer than a second.
    /// He plays by <see cref="Mate.Accompany"/>: both go through the same numbers, and wait there for what the other says or does.
    /// </summary>
    public void SpendTimeTogether()
    {
        // 1. The second player comes into the legion.
        OpenChat();
        var wish = SeekBox<N_AskBox>(
            static box => box.rawData is AskLegionMsg { msg.name: var name } && name.StartsWith("Captain", StringComparison.Ordinal),
            "Nobody asks to join");
        PressIn(wish.Transform, "Box/ConfirmBtn");
        var (_, mate, said) = Hear(Mate.Joined);
        Tell("a line of chat", said, Stopwatch.GetTimestamp());

        // 2. He gets the parts that he has asked for.
        var parts = SeekBox<N_RequestBox>(box => box.rawData!.id == mate.id, "The second player's wish does not show");
        var given = Stopwatch.GetTimestamp();
        PressIn(parts.Transform, "Box/DonateBtn");
        Tell("a gift", given, Hear(Mate.Thanks).At);
        Agree("gave parts away");

        // 3. They sail as a team.
        Press("TeamMatchBtn");
        var team = SeekBox<N_TeamBattleBox>(static box => box.CheckInTeam(Id), "The team does not gather");
        Say(Aboard);
        Await(() => team.CheckInTeam(mate.id!), "The second player does not join the team");
        PressIn(team.Transform, "Box/GridBtn/BattleBtn");
        ChooseAnotherShip();
        Fight(mate.name!, endBattle);
        OpenChat();
        SeekBox<N_Battleresbox>(box => box.slots.Exists(slot => slot.nameLabel.Text == mate.name), "The chat does not tell how the battle went");
        Console.WriteLine("sailed into battle as a team, and home again");

        // 4. Against another clan.
        FightAnotherClan(mate);
        // 5. From rooms.
        MeetInRooms(mate);
        // 6. A letter comes.
        WriteLetter(mate);
    }

    /// <summary>
    /// Fights a clan that has accepted a challenge. The second player comes along, and computer members of both clans take the other seats.
    /// </summary>
    void FightAnotherClan(ChatMsg mate)
    {
        Press("ClanBtns/ChallengeBtn", "BtnCreate", "ItemChallengeLegion(Clone)/BtnChallenge");
        var world = harbour().World;
        var room = world.Rooms.Find(Me.roomId!) ?? throw new InvalidOperationException("The challenge does not open");
        using (var company = new Neighbours(world, harbour().Lobby))
            Await(() =>
            {
                harbour().Lobby.Do(company.Stir);
                var isMateReady = room.notices.Exists(notice => notice.id == mate.id && notice.message == Mate.Ready);
                return isMateReady && room.places.TrueForAll(static place => place.IsTaken);
            }, "The seats of the challenge stay empty");
        Game.Play(1);
        Press("ItemInRoom/BtnBattle");
        Fight(mate.name!, () =>
        {
            var lost = room.places.Find(static place => !Captains.Contains(place.name));
            Need(lost == null, lost?.name + " is not in the challenge's battle");
            endBattle();
        });
        OpenChat();
        SeekBox<N_ChallengeBox>(TellsOfVictory, "The chat does not tell how the challenge ended");
        Console.WriteLine("fought another clan, ten captains in one battle, and won");

        bool TellsOfVictory(N_ChallengeBox box) => box.rawData is AskLegionMsg { status: (int)ChallengeBoxStatus.over } news
            && news.roomId == room.id && box.itemResult.Child<Label>("LabelWin").Text == "VICTORY";
    }

    static void Tell(string what, long from, long to)
    {
        var delay = Stopwatch.GetElapsedTime(from, to);
        Console.WriteLine($"{what} reached the other player after {delay.TotalMilliseconds:0} ms");
        Need(delay.TotalSeconds <= 1, what + " took longer than a second");
    }
}
