/*
 * Shows a list of banned players or clans and lets permitted members lift a ban. BlacklistView
 * holds the whole flow, while its two subclasses supply the requests, the row template and the
 * window that a row opens. Show prepares the table and calls Fetch, whose answer goes to Refresh.
 * Lifting a ban runs from the row's button through a confirmation to Forgive, and its answer goes
 * to the same Refresh, so the table changes only when a reply arrives.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Challenges;

/// <summary>Whom the clan has shut out. Its leaders can let them in again.</summary>
public abstract class BlacklistView : BasePop
{
    /// <summary>A player or a clan.</summary>
    protected sealed record Outcast(string Id, string Name, string Region);

    const int RowHeight = 140;

    public Label labelPrompt = null!;
    public SceneObject itemEmpty = null!;
    public EntryList tableList = null!;

    protected abstract string RowTemplate { get; }
    protected abstract ClanWindowType Window { get; }
    /// <param name="done">Hears the list; null when it was refused.</param>
    protected abstract void Fetch(Action<IEnumerable<Outcast>?> done);
    /// <summary>
    /// The answer must be the complete list after the removal, not just the change: Refresh drops
    /// each row that is missing from it.
    /// </summary>
    protected abstract void Forgive(string id, Action<IEnumerable<Outcast>?> done);

    /// <summary>
    /// The row builder is registered before the request, so it is there when the answer comes. The
    /// hint for an empty list stays hidden until then, as nothing is known yet.
    /// </summary>
    public override void Show(MasterControl mc)
    {
        labelPrompt.SetText("LIST_IS_EMPTY");
        itemEmpty.Active = false;
        tableList.Show<Outcast>(RowTemplate, RowHeight, ShowRow);
        Fetch(Refresh);
    }

    /// <summary>Rows that stay are left as they are, and so is the place where one reads.</summary>
    void Refresh(IEnumerable<Outcast>? list)
    {
        // A refusal leaves the rows as they were. The view may also have been closed while the
        // request was under way.
        if (list == null || !this.IsAlive()) return;
        // Ids must be unique within a reply, since ToDictionary throws on a duplicate.
        var left = list.ToDictionary(static outcast => outcast.Id);
        // Runs backwards so that a removal does not shift rows still to be checked. Taking an id
        // out of the dictionary answers whether the row stays, and leaves only newcomers behind.
        // With rows A, B, C and a reply of A, C, D, row B is removed and D remains to be appended.
        for (var i = tableList.boxes.Count - 1; i >= 0; i--)
            if (!left.Remove(((Outcast)tableList.boxes[i].baseMsg).Id)) tableList.Remove(i, 1);
        tableList.Append(left.Values);
        itemEmpty.Active = tableList.boxes.Count == 0;
    }

    void ShowRow(Transform row, Outcast outcast)
    {
        var (name, plate) = (TextTool.Instance.Filter(outcast.Name, out _), row.Child<EventTrigger>("SpriteBg"));
        plate.Child<Label>("LabelName").Text = name;
        plate.Child<Sprite>("SpriteRegion").SpriteName = GameConfig.FlagUIFilter("Flag", outcast.Region);
        BtnBindChangeEvent(plate, () => ClanWindowMag.inst?.OpenWindow(Window, outcast.Id));
        BtnBindChangeEvent(plate.Child<EventTrigger>("BtnDelete"), () =>
        {
            // The right is checked at the press, so a job that changed while the list was open
            // counts.
            if (!JobAdapter.Instance.AllowSetting(Owner.job)) ShowLabelWarn("No permission");
            else AskToConfirm("Warning", TextTool.Instance.Text("BLACKLIST_REMOVE_TIPS", name), () => Forgive(outcast.Id, Refresh));
        });
    }
}

/// <summary>Players who may not join the clan again.</summary>
public sealed class BlacklistModule : BlacklistView
{
    protected override string RowTemplate => "RerodeviPrefab/ItemClanBlacklist";
    protected override ClanWindowType Window => ClanWindowType.Player;
    protected override void Fetch(Action<IEnumerable<Outcast>?> done) =>
        RerodeviIO.GetClanBlacklistMsg(reply => done(Read(reply)), Owner.id, Owner.clan);
    protected override void Forgive(string id, Action<IEnumerable<Outcast>?> done) =>
        RerodeviIO.RemoveClanBlacklistMsg(reply => done(Read(reply)), Owner.id, id);
    /// <summary>
    /// A success without a list reads as empty and clears the table. Null is kept for a refusal,
    /// which Refresh ignores.
    /// </summary>
    static IEnumerable<Outcast>? Read(ClanBlacklistRes reply) =>
        reply.success ? (reply.players ?? []).Select(static player => new Outcast(player.id, player.name, player.region)) : null;
}

/// <summary>Clans that may not challenge this one again.</summary>
public sealed class ChallengeBlacklistPop : BlacklistView
{
    public Label labelTitle = null!;
    public EventTrigger btnDisable = null!, btnClose = null!;

    protected override string RowTemplate => "RerodeviPrefab/ItemChallengeBlacklist";
    protected override ClanWindowType Window => ClanWindowType.Clan;
    protected override void Fetch(Action<IEnumerable<Outcast>?> done) =>
        RerodeviIO.GetChallengeBlacklistMsg(reply => done(Read(reply)), Owner.id, Owner.clan);
    protected override void Forgive(string id, Action<IEnumerable<Outcast>?> done) =>
        RerodeviIO.RemoveChallengeBlacklistMsg(reply => done(Read(reply)), Owner.id, id);
    static IEnumerable<Outcast>? Read(ChallengeBlacklistRes reply) =>
        reply.success ? (reply.clans ?? []).Select(static clan => new Outcast(clan.id, clan.name, clan.region)) : null;

    /// <summary>
    /// The title and the ways out belong to this popup alone. The base sets up neither, so it is
    /// called last to fill the table.
    /// </summary>
    public override void Show(MasterControl mc)
    {
        labelTitle.SetText("BLACK_LIST");
        BindWaysOut(btnClose, btnDisable);
        base.Show(mc);
    }
}
