using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Platform;
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ContainerShop(MasterControl lobby) => Tab(lobby, MasterControl.SHOP_PANEL);
    public static void ContainerShopOffer(MasterControl lobby)
    {
        lobby.player!.daily.pack.free = false;
        ContainerShop(lobby);
    }
    public static void ContainerShopEmpty(MasterControl lobby)
    {
        var daily = lobby.player!.daily;
        (daily.pack.free, daily.pack.content) = (false, ["chest7"]);
        foreach (var offer in daily.modules) offer.count = 0;
        foreach (var key in daily.chestLimit.Keys) daily.chestLimit[key] = 0;
        ContainerShop(lobby);
    }
    public static void PopOpenChest(MasterControl lobby) => Chest(lobby, 4, false);
    public static void PopOpenChestFull(MasterControl lobby) => Chest(lobby, 9, true);

    public static void PopShopPurchase(MasterControl lobby) => Purchase(lobby).ShowItemChest(lobby, "shop4", 4, 300, Currency.Gems, null);
    public static void PopShopPurchaseParts(MasterControl lobby) => Purchase(lobby).ShowItemProp(lobby, 6, 1, 20, 800, static () => { }, 0);
    public static void PopShopPurchasePack(MasterControl lobby) => Purchase(lobby).ShowItemProp(lobby, 0, 3, 20, 20, static () => { }, -1);
    public static void PopShopPurchaseGold(MasterControl lobby) => Purchase(lobby).ShowItemGold(lobby, 2, default, null);
    public static void PopShopPurchaseTokens(MasterControl lobby) => Purchase(lobby).ShowItemTT(lobby, 3, default, null);
    static ShopPurchasePop Purchase(MasterControl lobby) => Make<ShopPurchasePop>(lobby, "PopShopPurchase");

    static void Chest(MasterControl lobby, int quality, bool isFull)
    {
        var chest = new SpecialChest
        {
            quality = quality, gold = 850, gem = 12,
            rewards = [new() { shipId = 9, moduleIdx = 1, count = 6 }, new() { shipId = 1, moduleIdx = 2, count = 22 }],
        };
        if (isFull)
            for (var i = 0; i < 30; i++) chest.rewards.Add(new() { shipId = i % 15, moduleIdx = i / 15 * 3, count = 40 - i });
        var haul = chest.SetOpenInfo(lobby.player!.gold, lobby.player.gem, lobby.player.dock);
        lobby.OpenChestEffect(haul, lobby.Transform, quality, TalkingDataReport.BATTLE_CHEST, lobby.player.arena, 0, true, isFull ? "Regatta" : "");
    }
}
