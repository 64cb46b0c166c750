using System.Globalization;
using Tessarn.Game.Core;

namespace Tessarn.Game.Lobby.Server;

public partial class Player
{
    const int GuideLength = 15;

    public bool HasLegion() => !string.IsNullOrEmpty(clan);

    public void SetStatistic(Statistic? p_statistic, Achievement? p_ach)
    {
        if (p_statistic != null) statistic = p_statistic;
        if (p_ach != null) ach = p_ach;
    }

    public void CheckClearCache()
    {
        if (clearCache) TessarnFileMgr.Instance.Clear();
    }

    /// <summary>Accounts from before the lessons had digits of their own get them now.</summary>
    public void CheckResetGameNewGuid()
    {
        if (!string.IsNullOrEmpty(gameNewGuide)) return;
        gameNewGuide = (gameGuide == -1 ? "1" : gameGuide.ToString(CultureInfo.InvariantCulture)).PadRight(GuideLength, '0');
    }

    /// <summary>Brings this device's crew decks and the server's together; this device's win.</summary>
    public void AutoSaveCrewDecks(bool needLoading, bool isLogin)
    {
        var files = TessarnFileMgr.Instance;
        var stored = files.LoadCrewDecks();
        if (stored == null) { files.SaveCrewDecks(crew.decks); return; }
        if (isLogin && AreOnServer(stored)) return;
        RerodeviIO.DeployCrewMsg(reply =>
        {
            if (!reply.success) return;
            UpdateCrewDeployInfo(reply);
            files.SaveCrewDecks(crew.decks);
        }, id, stored, needLoading);
    }

    bool AreOnServer(List<Deck> stored) => stored.Count == crew.decks.Count
        && stored.Zip(crew.decks).All(static pair => pair.First.crews.SequenceEqual(pair.Second.crews.Take(pair.First.crews.Count)));

    public void UpdateCrewDeployInfo(CrewDeployRes reply) => crew = reply.crew ?? crew;

    /// <summary>0 plays with the own region, 1 with the whole world.</summary>
    public int GetMatchRegion()
    {
        if (int.TryParse(TessarnFileMgr.Instance.LoadMatchRegion(), NumberStyles.Integer, CultureInfo.InvariantCulture, out var region)) return region;
        SetMatchRegion(0);
        return 0;
    }

    public void SetMatchRegion(int p_matchRegion) => TessarnFileMgr.Instance.SaveMatchRegion(p_matchRegion.ToString(CultureInfo.InvariantCulture));
}
