using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>Clans to join, or those that a name or the filters find.</summary>
public sealed class SearchPanelView : BasePanel
{
    const int MostTrophies = 50000, TrophyStep = 500;
    const float SlideTime = 0.2f;

    public ClanRows list = null!;
    public TextInput searchInput = null!;
    public EventTrigger adSearchBtn = null!, searchClanBtn = null!;
    public TwoWaySwitch openOnly = null!;
    public SceneObject nothing = null!, loadingbar = null!, showAdSearchPanel = null!, spyglass = null!;
    public Transform advPanelTrans = null!;
    public Sprite advSearchArw = null!;
    public Grid advSearchGrid = null!;
    public RegionRow rowRegion = null!;
    public StepRow rowMinMem = null!, rowMaxMem = null!, rowPointReq = null!;
    int minMem = 1, maxMem = Rules.ClanCapacity, pointReq, searches;
    bool pubOpen, isOpen;

    Vector3 Closed => new(0, showAdSearchPanel.Get<Panel>()!.ClipRegion.W, 0);

    public override void Show(MasterControl mc, int page)
    {
        isOpen = advSearchArw.FlipY = false;
        (showAdSearchPanel.Active, spyglass.Active, advPanelTrans.LocalPosition) = (false, true, Closed);
        Search();
    }

    protected override void Wake()
    {
        rowRegion.Bind(this, null, hasAny: true);
        rowRegion.Region = SelectRegionPop.Any;
        rowMinMem.Bind(way => SetMembers(minMem + way, Math.Max(maxMem, minMem + way)), runsOn: true);
        rowMaxMem.Bind(way => SetMembers(Math.Min(minMem, maxMem + way), maxMem + way), runsOn: true);
        rowPointReq.Bind(way => SetTrophies(pointReq + way * TrophyStep), runsOn: true);
        openOnly.Show(() => pubOpen, isOn => pubOpen = isOn);
        advSearchGrid.Reposition();
        SetMembers(minMem, maxMem);
        SetTrophies(0);
        searchInput.Limit = Rules.NameLength;
        searchInput.onFocus.Add((_, isIn) => searchInput.Value = isIn ? "" : Markup.Strip(searchInput.Value));
        searchInput.onSubmit.Add(Search);
        BtnBindChangeEvent(adSearchBtn, () => SlideFilters(!isOpen));
        BtnBindChangeEvent(searchClanBtn, Search);
    }

    void SetMembers(int fewest, int most)
    {
        (minMem, maxMem) = (Math.Clamp(fewest, 1, Rules.ClanCapacity), Math.Clamp(most, 1, Rules.ClanCapacity));
        Write(rowMinMem, minMem, 1, Rules.ClanCapacity);
        Write(rowMaxMem, maxMem, 1, Rules.ClanCapacity);
    }

    void SetTrophies(int trophies)
    {
        pointReq = Math.Clamp(trophies, 0, MostTrophies);
        Write(rowPointReq, pointReq, 0, MostTrophies);
    }

    static void Write(StepRow row, int value, int lowest, int highest)
    {
        row.labelValue.Text = Digits(value);
        row.ShowEnds(value == lowest, value == highest);
    }

    void SlideFilters(bool isIn)
    {
        if (isIn == isOpen) return;
        isOpen = isIn;
        advSearchArw.FlipY = isIn;
        showAdSearchPanel.Active = spyglass.Active = true;
        var slide = TweenPosition.Begin(advPanelTrans.Object, SlideTime, isIn ? Vector3.Zero : Closed);
        slide.OnFinished = () => (isOpen ? spyglass : showAdSearchPanel).Active = false;
    }

    void Search()
    {
        var search = ++searches;
        list.Clear();
        nothing.Active = false;
        loadingbar.Active = true;
        var name = searchInput.Value;
        const string Anywhere = "GLOBAL";
        var region = rowRegion.Region == SelectRegionPop.Any ? Anywhere : rowRegion.Region;
        var isFiltered = region != Anywhere || minMem > 1 || maxMem < Rules.ClanCapacity || pointReq > 0 || pubOpen;
        if (isOpen && isFiltered) RerodeviIO.SearchClanMsg(Found, Owner.id, name, region, minMem, maxMem, pointReq, pubOpen);
        else if (name.Length > 0) RerodeviIO.SearchClanMsg(Found, Owner.id, name, Anywhere, 1, Rules.ClanCapacity, 0, false);
        else RerodeviIO.ListClanMsg(Found, Owner.id, Owner.score, Owner.region);

        void Found(List<ClanInfo>? clans)
        {
            if (this.IsAlive() && search == searches) UpdateBox(clans ?? []);
        }
    }

    void UpdateBox(List<ClanInfo> clans)
    {
        loadingbar.Active = false;
        SlideFilters(false);
        list.Clear();
        list.Add(clans);
        list.ResetToTop();
        nothing.Active = clans.Count == 0;
    }
}
