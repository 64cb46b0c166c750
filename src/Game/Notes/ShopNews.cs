namespace Tessarn.Game.Notes;

/// <summary>For the shop, the purchase, the pass and the VIP popup.</summary>
public sealed class ShopNews
{
    /// <summary>The section with which the shop opens; −1 for none in particular.</summary>
    public int hasOrder = -1;
    /// <summary>The day's goods are being fetched, or have come.</summary>
    public bool isLoading, isRefresh;
    /// <summary>Parts came from the clan while some were being bought.</summary>
    public bool toRefresh;
    /// <summary>A new day of the VIP time, or a new season of the pass, is being fetched.</summary>
    public bool isVipLoading, isPassLoading;
}
