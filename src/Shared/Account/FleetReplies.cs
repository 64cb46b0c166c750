namespace Tessarn.Shared.Account;

// Replies about chests, ships, crews and the shop. Gold, gems and dust are new totals; a record that did not change is absent.

public class SignChestRes : BaseRes
{
    public Bonus? bonus;
}

/// <summary>A reply that may bring a chest, already opened.</summary>
public abstract class ContentRes : BaseRes
{
    public PackContent? packContent;
    public int gold, gem;
    public Dock? dock;
    public Daily? daily;
}

public class OpenChestRes : ContentRes
{
    public Bonus? bonus;
}

public class UpgradeShipRes : BaseRes
{
    public Crew? crew;
    public Dock? dock;
    /// <summary>Enhanced parts count for the day's quests.</summary>
    public Daily? daily;
    public int gem, gold;
}

public class CrewRenameRes : BaseRes
{
    public int deckIdx;
    public string name = "";
}

public class CrewDeployRes : BaseRes
{
    public Crew? crew;
}

public class CrewBuyRes : BaseRes
{
    public int gold, gem, crystal;
    public Item? item;
    public Crew? crew;
    public Daily? daily;
    /// <summary>The cards that were drawn.</summary>
    public List<string>? crewContent;
}

public class CrewDealRes : BaseRes
{
    public int dust;
    public Item? item;
    public Crew? crew;
    public Daily? daily;
}

public class RefreshShopRes : BaseRes
{
    public Dock? dock;
    public Daily? daily;
    public Festival? festivalEvent;
    public CheckinDate? checkinDate;
}

public class BuyModuleRes : BaseRes
{
    public Daily? daily;
    public Dock? dock;
    public int gem, gold;
    public ExtData? extData;
}

public class BuyChestRes : ContentRes
{
    public ExtData? extData;
}

public class ExchangeRes : BaseRes
{
    public int gold, gem;
}

public class BuyTradeRes : BaseRes
{
    public int gem;
    public ExtData? extData;
}
