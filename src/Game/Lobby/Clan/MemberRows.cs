/*
 * Ranks a clan's members and lists them, with those who are away at the end. Fill writes each rank
 * into the member's idx, adds the rows in their final order and scrolls to the player's own row if
 * it lies too far down. MemberBox.SetBox later reads that idx for number and medal, so members
 * must be ranked before a box is dressed.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A member of a clan; a click shows the captain.</summary>
public sealed class MemberBox : ButtonInterface
{
    static readonly string[] medals = ["MemFirst", "MemSecond", "MemThird"];

    public Sprite box = null!, posBack = null!, locIcon = null!, arenaIcon = null!, onlinePoint = null!;
    public Label posLabel = null!, nameLabel = null!, jobLabel = null!, donatedLabel = null!, battleLabel = null!, scoreLabel = null!;
    public string id = "";

    protected override void Wake() => EventTrigger.Get(box.Object).onClick.Add(() => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Player, id));

    public void SetBox(PlayerMember member)
    {
        id = member.id;
        var isSelf = id == GameCore.Instance.pd!.id;
        box.SpriteName = isSelf ? "Membox_s" : "Membox_n";
        // Ranks start at 1, hence the minus: rank 3 takes medals[2], rank 4 has no medal. A rank
        // of 0 would reach outside the array.
        posBack.SpriteName = member.idx <= medals.Length ? medals[member.idx - 1] : "";
        posLabel.Text = BasePanel.Digits(member.idx);
        posLabel.Color = member.idx <= medals.Length ? Color.White : isSelf ? Color.Palette["self"] : Color.FromRgb(0x91ded9);
        locIcon.SpriteName = GameConfig.FlagUIFilter("Flag", member.region);
        onlinePoint.SpriteName = member.status switch { 0 => "", 1 => "online_logo", _ => "inbattle_logo" };
        nameLabel.Text = TextTool.Instance.Filter(member.name, out _);
        nameLabel.Color = Color.Palette[isSelf ? "self" : "foam"];
        jobLabel.SetText(JobAdapter.Instance.GetJobName(member.job));
        donatedLabel.Text = BasePanel.Digits(member.activeDegree.donate);
        battleLabel.Text = BasePanel.Digits(member.activeDegree.battle);
        arenaIcon.SpriteName = "top_arena_" + BasePanel.Digits(member.arena);
        scoreLabel.Text = BasePanel.Digits(member.score);
    }
}

public sealed class MemberBoxOp(PlayerMember member, Vector3 position, int height) : CommonNYScrollBase<MemberBox, PlayerMember>(member, position, height);

/// <summary>The members of a clan: who is here comes first, numbered by trophies.</summary>
public sealed class MemberRows : RowList<MemberBoxOp, MemberBox, PlayerMember>
{
    const int RowHeight = 96, RowPitch = 110, FullView = 6;
    /// <summary>The own row shows up so far below the top.</summary>
    const float OwnRowAt = 275;

    /// <summary>
    /// Half of the gap between two rows: (110 - 96) / 2 = 7.
    /// </summary>
    public MemberRows() => offset = (RowPitch - RowHeight) / 2;

    public void Fill(List<PlayerMember> members, string ownId)
    {
        Clear();
        List<PlayerMember> ranked = [.. members.OrderByDescending(static member => member.score)];
        for (var i = 0; i < ranked.Count; i++) ranked[i].idx = i + 1;
        // False sorts before true, so status 0 goes last. The sort is stable and keeps the order
        // by score within both groups: with 900 (away), 800 and 700, the rows show ranks 2, 3, 1.
        ranked = [.. ranked.OrderBy(static member => member.status == 0)];
        Add(ranked);
        ResetToTop();
        // Indices 0 to 5 need no jump, and an absent player gives -1, which fails the same test.
        // The place is handed over as a share of the view less one row: with a view of 660 it is
        // 275 / 550 = 0.5.
        if (ranked.FindIndex(member => member.id == ownId) is >= FullView and var own) JumpTo(own, OwnRowAt / (ViewHeight - RowPitch));
    }

    protected override MemberBoxOp GenerateBox(PlayerMember member) => new(member, Place(RowHeight), RowHeight);
    protected override string KindOf(MemberBoxOp row) => "RerodeviPrefab/MemberBox";
    protected override void Dress(MemberBox box, MemberBoxOp row) => box.SetBox(row.baseMsg);
}
