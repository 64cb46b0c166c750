using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>Friend, foe and the player have the same colours wherever they show; templates know them as "own", "enemy" and "self".</summary>
public static class SideColors
{
    public static readonly Color Own = Color.Palette["own"], Enemy = Color.Palette["enemy"], Self = Color.Palette["self"];
    static readonly string ownTag = Markup.Open(Own), enemyTag = Markup.Open(Enemy);

    public static Color Of(bool isOwn) => isOwn ? Own : Enemy;
    /// <summary>For a name in a line of text; "[-]" ends it.</summary>
    public static string Tag(bool isOwn) => isOwn ? ownTag : enemyTag;
}
