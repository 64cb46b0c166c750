using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>How a battle went that began in the chat, and who was in it.</summary>
public sealed class N_Battleresbox : N_BaseBox
{
    static readonly Color gold = new(0.9607843f, 0.8f, 0.4862745f), steel = Color.FromRgb(0xc3d3dc);

    public List<BattleResSlot> slots = [];
    public Label resLabel = null!;
    public Sprite mvpSprite = null!;
    public Grid grid = null!;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        var battle = ((BattleResultMsg)msg).msg;
        var isWon = battle.result == 1;
        resLabel.SetText(battle.result switch { 0 => "DEFEAT", 1 => "VICTORY", _ => "DRAW" });
        resLabel.GradientBottom = isWon ? gold : steel;
        box.SpriteName = isWon ? "ResSucDrop" : "ResFailDrop";
        var players = ByMerit(battle.players);
        mvpSprite.Object.Active = players.Exists(static player => player.mvp);
        mvpSprite.SpriteName = (isWon, TextTool.Instance.IsChinese()) switch
        {
            (true, false) => "total_mvp_logo", (true, true) => "total_mvp_logo_zh", (false, false) => "total_mvp_d_logo", _ => "total_mvp_logo_d_zh",
        };
        for (var i = 0; i < slots.Count; i++)
        {
            slots[i].Object.Active = i < players.Count;
            if (i >= players.Count) continue;
            var player = players[i];
            slots[i].nameLabel.Text = TextTool.Instance.Filter(player.name, out _);
            slots[i].flagIcon.SpriteName = player.region;
            Opens(slots[i], ClanWindowType.Player, player.user_id);
        }
        grid.Reposition();
    }

    /// <summary>The best player first.</summary>
    internal static List<BattleResPlayer> ByMerit(List<BattleResPlayer> players) =>
        [.. players.OrderByDescending(static player => player.mvp).ThenByDescending(static player => player.mvp_score)];
}

public sealed class BattleResSlot : Component
{
    public Sprite flagIcon = null!;
    public Label nameLabel = null!;
}
