namespace Tessarn.Game.Lobby.Root;

/// <summary>The window in which parts are bought, for screens that offer some.</summary>
public interface IPartSale
{
    /// <param name="price">Diamonds for all of them.</param>
    /// <param name="after">Runs when they have been bought.</param>
    /// <param name="offer">Which of the shop's offers of the day this is; −1 for a part of a ship's pack.</param>
    void ShowItemProp(MasterControl mc, int s_index, int p_index, int count, int price, Action after, int offer);
}
