namespace Tessarn.Engine.Ocean;

/// <summary>The page on which the kinds of trees are filmed, row by row: broad crowns first, then palms.</summary>
public static class TreeBook
{
    public const int Columns = 4, Rows = 2, Count = Columns * Rows, FirstPalm = 6;
}
