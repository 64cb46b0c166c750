namespace Tessarn.Game.Notes;

/// <summary>For the shop, the purchase, the pass and the VIP popup.</summary>
public sealed class ShopNews
{
    /// <summary>The section with which the shop opens; −1 for none in particular.</summary>
    public int hasOrder = -1;
    /// <summary>The day's goods have come.</summary>
    public bool isRefresh;
    /// <summary>Parts came from the clan while some were being bought.</summary>
    public bool toRefresh;
}
