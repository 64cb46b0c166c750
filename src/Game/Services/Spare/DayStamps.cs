namespace Tessarn.Game.Services.Spare;

/// <summary>When the day's goods and offers were last seen. The account knows that now.</summary>
public static class DayStamps
{
    public const string FRONT_PACKTS = "frontPackTs", FRONT_REFRESHTS = "frontRefreshTs", REFRESH_SHOP = "refreshShop", REFRESH_PACK = "refreshPack";

    extension(TessarnFileMgr files)
    {
        public string? LoadFrontPackTs() => files.LoadById(FRONT_PACKTS);
        public void SaveFrontPackTs(string s) => files.SaveById(FRONT_PACKTS, s);
        public string? LoadFrontRefreshTs() => files.LoadById(FRONT_REFRESHTS);
        public void SaveFrontRefreshTs(string s) => files.SaveById(FRONT_REFRESHTS, s);
        public string? LoadRefreshShop() => files.LoadById(REFRESH_SHOP);
        public void SaveRefreshShop(string s) => files.SaveById(REFRESH_SHOP, s);
        public string? LoadRefreshPack() => files.LoadById(REFRESH_PACK);
        public void SaveRefreshPack(string s) => files.SaveById(REFRESH_PACK, s);
    }
}
