using Tessarn.Game.Platform;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>Chests, ships, crews and the shop.</summary>
public static partial class RerodeviIO
{
    public static void SignChestMsg(Action<SignChestRes>? callback, string id, int index) => Send(GameOrders.SignChest, Decode(callback), id, index);
    /// <param name="gem">The price that was shown; the server goes by its own.</param>
    public static void OpenChestMsg(Action<OpenChestRes>? callback, string id, int index, int gem) =>
        Send(GameOrders.OpenChest, Decode(callback), id, index);

    public static void BuildShipMsg(Action<UpgradeShipRes>? callback, string id, int index) =>
        Send(GameOrders.BuildShip, Decode(callback), id, index);
    public static void UpgradeShipMsg(Action<UpgradeShipRes>? callback, string id, int index) =>
        Send(GameOrders.UpgradeShip, Decode(callback), id, index);
    public static void UpgradeModuleMsg(Action<UpgradeShipRes>? callback, string id, List<int> module, int index) =>
        Send(GameOrders.UpgradeModule, Decode(callback), id, module, index);
    public static void SellModuleMsg(Action<UpgradeShipRes>? callback, string id, int index) =>
        Send(GameOrders.SellModule, Decode(callback), id, index);
    public static void ResetShipMsg(Action<UpgradeShipRes>? callback, string id, int index) =>
        Send(GameOrders.ResetShip, Decode(callback), id, index);

    public static void RenameDeckMsg(Action<CrewRenameRes>? callback, string id, int deckIdx, string name) =>
        Send(GameOrders.RenameDeck, Decode(callback), id, deckIdx, name);
    public static void DeployCrewMsg(Action<CrewDeployRes>? callback, string id, List<Deck> decks, bool needLoading) =>
        Send(needLoading, GameOrders.DeployCrews, Decode(callback), id, decks);
    public static void BuyCrewMsg(Action<CrewBuyRes>? callback, string id, int crewIdx) => Send(GameOrders.BuyCrew, Decode(callback), id, crewIdx);
    public static void CreateCrewMsg(Action<CrewDealRes>? callback, string id, string crewId) =>
        Send(GameOrders.CreateCrew, Decode(callback), id, crewId);
    public static void DestroyCrewMsg(Action<CrewDealRes>? callback, string id, Dictionary<string, int> crewIds, List<Deck> decks) =>
        Send(GameOrders.DestroyCrew, Decode(callback), id, crewIds, decks);

    public static void RefreshShopMsg(Action<RefreshShopRes>? callback, string id)
    {
        var native = NativeMgr.Instance;
        Send(GameOrders.RefreshShop, Decode(callback), id, (int)GameConfig.GAME_CHANNEL, BundleId,
            native.GetDeviceType(), TextTool.Instance.currentLanguage, native.GetCountry());
    }

    public static void BuyModuleMsg(Action<BuyModuleRes>? callback, string id, int index, int count) =>
        Send(GameOrders.BuyModule, Decode(callback), id, index, count);
    public static void BuyShipMsg(Action<BuyModuleRes>? callback, string id, int shipId, int index) =>
        Send(GameOrders.BuyShip2, Decode(callback), id, shipId, index);
    public static void BuyChestMsg(Action<BuyChestRes>? callback, string id, string chestId) =>
        Send(GameOrders.BuyChest, Decode(callback), id, chestId);
    public static void ExchangeMsg(Action<ExchangeRes>? callback, string id, int index) => Send(GameOrders.Exchange, Decode(callback), id, index);
    public static void BuyTradeToken(Action<BuyTradeRes>? callback, string id, int idx) => Send(GameOrders.BuyTradeToken, Decode(callback), id, idx);
}
