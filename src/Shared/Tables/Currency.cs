namespace Tessarn.Shared.Tables;

/// <summary>What a price is asked in, by its number in tables and chests.</summary>
public enum Currency { Gems = 3, Gold = 4 }
