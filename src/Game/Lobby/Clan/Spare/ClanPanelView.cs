using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Clan.Spare;

/// <summary>Clans that would take the player, or those of a certain name.</summary>
public sealed class ClanPanelView : ClanRows
{
    public Label hintMsg = null!;
    public TextInput searchInput = null!;
    public Transform loadingbar = null!;
    public EventTrigger searchBtn = null!;

    protected override void Start()
    {
        searchBtn.onClick.Add(Search);
        searchInput.onSubmit.Add(Search);
        InitView();
    }

    public void InitView() => Ask("");
    public void Search() => Ask(searchInput.Value);

    void Ask(string name)
    {
        loadingbar.Object.Active = true;
        Clear();
        hintMsg.Text = "";
        var own = GameCore.Instance.pd!;
        if (name.Length == 0) RerodeviIO.ListClanMsg(UpdateBox, own.id, own.score, own.region);
        else RerodeviIO.SearchClanMsg(UpdateBox, own.id, name, "GLOBAL", 1, Rules.ClanCapacity, 0, false);
    }

    public void UpdateBox(List<ClanInfo>? infoList)
    {
        if (!this.IsAlive()) return;
        Clear();
        for (var i = 0; i < infoList?.Count; i++) infoList[i].idx = i;
        Add(infoList ?? []);
        ResetToTop();
        hintMsg.SetText(boxes.Count == 0 ? "No Legion Recommend" : "");
        loadingbar.Object.Active = false;
    }
}
