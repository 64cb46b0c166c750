using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Account;

// How long the way to each region's servers takes.
public sealed partial class SetPop
{
    public List<NetTestResult> results = [];

    static RegionServerTestMgr Test => RegionServerTestMgr.Instance;
    Grid GridServer => itemServer.Child<Grid>("ScrollServers/GridServer");
    Transform Loading => itemServer.Child<Transform>("WidgetScroll");

    public void RefreshServersContent()
    {
        ClearServers();
        results = Test.GetTestList();
        for (var i = 0; i < results.Count; i++) RefreshNetCallback(masterControl.Create("ItemNet", GridServer.Transform)!.Transform, i);
        GridServer.Reposition();
        Restart(DelayReposition(), nameof(DelayReposition));
    }

    void ClearServers() => GridServer.Transform.DestroyChildren();

    public void RefreshNetCallback(Transform row, int index)
    {
        row.Child<Label>("LabelName").SetText(results[index].region);
        row.Child<Label>("LabelValue").Text = Test.GetPingByRegion(results[index].region);
    }

    IEnumerator<Wait> DelayReposition()
    {
        yield return Wait.FrameEnd;
        yield return Wait.FrameEnd;
        itemServer.Child<ScrollView>("ScrollServers").Value = 0;
    }

    void Refresh() { if (!Test.IsTesting()) Restart(RefreshServers(), nameof(RefreshServers)); }

    /// <summary>The measurement after the login may still be on its way.</summary>
    void ShowServers()
    {
        if (Test.IsNeedWait()) Restart(RefreshServers(), nameof(RefreshServers));
        else RefreshServersContent();
    }

    IEnumerator<Wait> RefreshServers()
    {
        Test.StartTest(null);
        ClearServers();
        ShowServersLoading();
        yield return Wait.Until(static () => !Test.IsTesting());
        DestroyServersLoading();
        RefreshServersContent();
    }

    public void ShowServersLoading()
    {
        DestroyServersLoading();
        ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemLoadingLine", Loading);
    }

    public void DestroyServersLoading() => Loading.DestroyChildren();
}
