using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

/// <summary>One recorded battle: both sides' ships, where and when it was, and who won if the player has seen it.</summary>
public sealed class RecordBox : BasePanel
{
    public Sprite spriteBg = null!;
    public Label labelMap = null!, labelMode = null!, labelTime = null!, labelView = null!;
    public Transform tableRegionA = null!, tableRegionB = null!, itemTeamA = null!, itemTeamB = null!;
    public Label labelTeamA = null!, labelTeamB = null!;
    public EventTrigger btnGet = null!;
    public SceneObject itemNew = null!, itemSeen = null!;

    public void Show(Replay battle, bool isSeen, Action watch)
    {
        var map = ShipDB.GetMapInfo(battle.map);
        labelMap.SetText(map?.name ?? "");
        labelMode.SetText(map == null ? "" : map.mode + " Mode");
        labelTime.Text = RerodeviValue.TimeFormat(battle.timestamp);
        ShowTeam(battle, 1, isSeen);
        ShowTeam(battle, 2, isSeen);
        spriteBg.SpriteName = isSeen ? "video_bg_1" : "video_bg_0";
        (itemNew.Active, itemSeen.Active) = (!isSeen, isSeen);
        labelView.SetText(isSeen ? "REPLAY_WATCHED" : "");
        btnGet.Object.Get<Sprite>()!.SpriteName = isSeen ? "key_n" : "key_amber_n";
        btnGet.Transform.Child<Label>("LabelBN").Color = isSeen ? Color.Palette["foam"] : Color.Palette["rust"];
        BtnBindChangeEvent(btnGet, watch);
    }

    static string Verdict(int winner, int team) => winner == team ? "VICTORY" : winner == 0 ? "DRAW" : "";

    void ShowTeam(Replay battle, int side, bool isSeen)
    {
        var (team, head, players, task) = side == 1
            ? (battle.team1, tableRegionA, itemTeamA, labelTeamA)
            : (battle.team2, tableRegionB, itemTeamB, labelTeamB);
        // The verdict stands where the task stood.
        var verdict = isSeen ? Verdict(battle.winner, side) : "";
        task.SetText(verdict.Length == 0 ? FontDB.GetGameModeTeamHint(battle.gameMode, side) : "");
        Picture(head, "SpriteRegion", GameConfig.FlagUIFilter("Flag", team.region));
        Text(head, "LabelLegion").Text = Markup.Strip(team.name);
        Text(head, "LabelResult").SetText(verdict);
        for (var i = 0; i < players.ChildCount; i++)
        {
            var slot = players.GetChild(i);
            slot.Object.Active = i < team.players.Count;
            if (slot.Object.Active) ShowPlayer(slot, team.players[i]);
        }
    }

    void ShowPlayer(Transform slot, ReplayPlayer player)
    {
        Picture(slot, "ItemName/SpriteRegion", GameConfig.FlagUIFilter("Flag", player.region));
        Text(slot, "ItemName/LabelName").Text = Markup.Strip(player.name);
        var ship = player.shipId;
        // A newer game may have sailed ships that this one lacks.
        slot.Child<SceneObject>("ItemSelect").Active = HasShip(ship);
        if (!HasShip(ship)) return;
        Picture(slot, "ItemSelect", ShipChooseBg(ship));
        Picture(slot, "ItemSelect/SpriteShip", ShipImg(ship));
        Picture(slot, "ItemSelect/ItemType/SpriteType", ShipTypeImg(ship));
        Picture(slot, "ItemSelect/SpriteLv", ShipLvImage(ship, player.shipLevel));
        Text(slot, "ItemSelect/LabelShipName").SetText(ShipName(ship));
        var parts = player.partsLvl.ConvertAll(static part => part == 1);
        Text(slot, "ItemSelect/LabelCP").Text = Digits(GetCurrentShipPower(parts, ship, player.shipLevel));
    }

    Label Text(Transform at, string path) => at.Child<Label>(path);
    void Picture(Transform at, string path, string name) => at.Child<Sprite>(path).SpriteName = name;
}
