using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Shop;

/// <summary>One of the shop's groups of goods, with the clock to its next ones.</summary>
public sealed class ShopSection : Component
{
    public Sprite spriteNB = null!;
    public Label labelTitle = null!, labelDesc = null!, labelTime = null!;
    public Transform spriteTime = null!, gridItem = null!;

    /// <summary>How far below the list's beginning it stands.</summary>
    public float Offset => -(Transform.LocalPosition.Y + Object.Get<Widget>()!.Max.Y);

    public void Show(int title, string next)
    {
        labelTitle.SetText(FontDB.SHOP_TITLE[title]);
        if (next.Length > 0) labelDesc.SetText(next);
    }

    public void Tick(string left)
    {
        labelTime.Text = left;
        spriteTime.Object.Get<Layout>()?.Reposition();
    }

    public void Clear() => gridItem.DestroyChildren();
}
