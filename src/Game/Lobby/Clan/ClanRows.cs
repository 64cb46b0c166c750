/*
 * Lists clans as rows that open the clan's window. ClanRows wraps each ClanInfo in a ClanBoxOp,
 * names the prefab for its box, and has Dress pass the row's clan to ClanBox.SetBox. SetBox also
 * keeps the clan's id, which the click handler from Wake reads only when it is pressed.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A clan in a list; a click shows it.</summary>
public sealed class ClanBox : ButtonInterface
{
    public Sprite box = null!;
    public ClanFlag badgeIcon = null!;
    public Label nameLabel = null!, memberLabel = null!, scoreLabel = null!;
    public ProgressBar members = null!;
    public string clan = "";

    /// <summary>
    /// Until SetBox has given an id, clan is empty and a click does nothing. Without a window
    /// manager it does nothing either.
    /// </summary>
    protected override void Wake() =>
        EventTrigger.Get(box.Object).onClick.Add(() => { if (clan.Length > 0) ClanWindowMag.inst?.OpenWindow(ClanWindowType.Clan, clan); });

    public void SetBox(ClanInfo info)
    {
        clan = info.id;
        box.SpriteName = info.id == GameCore.Instance.pd!.clan ? "Membox_s" : "Membox_n";
        badgeIcon.Region = info.region;
        nameLabel.Text = TextTool.Instance.Filter(info.name, out _);
        memberLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{info.members}/{Rules.ClanCapacity}");
        // The cast keeps the fraction: a half-full clan gives 0.5, where whole-number division
        // would give 0.
        members.Value = (float)info.members / Rules.ClanCapacity;
        members.Foreground!.Color = Color.Palette[info.members < Rules.ClanCapacity ? "ice" : "enemy"];
        scoreLabel.Text = info.score.ToString(CultureInfo.InvariantCulture);
    }
}

public sealed class ClanBoxOp(ClanInfo clan, Vector3 position, int height) : CommonNYScrollBase<ClanBox, ClanInfo>(clan, position, height);

/// <summary>A list of clans.</summary>
public class ClanRows : RowList<ClanBoxOp, ClanBox, ClanInfo>
{
    const int RowHeight = 114;

    public ClanRows() => offset = 5;

    protected override ClanBoxOp GenerateBox(ClanInfo clan) => new(clan, Place(RowHeight), RowHeight);
    protected override string KindOf(ClanBoxOp row) => "RerodeviPrefab/ClanBox";
    protected override void Dress(ClanBox box, ClanBoxOp row) => box.SetBox(row.baseMsg);
}
