using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A captain, met by the ship, with what the own rank allows to do with a member of the same clan.</summary>
public sealed class PlayerWindowView : ClanWindowInterface
{
    /// <summary>The water in each quality's colours, from the sky down.</summary>
    static readonly (uint Top, uint Bottom)[] waters =
        [(0x7d95a3, 0x435a67), (0x46b58a, 0x1d5f49), (0x4580e8, 0x1f4596), (0x9067e6, 0x4a2c99), (0xf0a033, 0xa1500f)];
    static readonly Vector2 keySize = new(256, 78);
    const float KeyGap = 12;

    public Label nameLabel = null!, tagLabel = null!, labelLevel = null!, scoreLabel = null!, highestTrophiesLabel = null!,
        mvpLabel = null!, winsLabel = null!, clanNameLabel = null!, clanJobLabel = null!, curShip = null!, curShipPower = null!;
    public Sprite badgeIcon = null!, arenaIcon = null!, curShipIcon = null!, curShipLevelIcon = null!;
    public Picture ground = null!, rim = null!, curShipPic = null!, mirror = null!;
    public Transform itemStar = null!, keys = null!;
    public SceneObject shown = null!;
    public EventTrigger clanSelectBtn = null!, demoteBtn = null!, kickBtn = null!, promoteBtn = null!, proLeaderBtn = null!, kbBtn = null!,
        emailBtn = null!;
    string clanId = "";

    protected override void Wake()
    {
        base.Wake();
        BtnBindChangeEvent(clanSelectBtn, () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Clan, clanId));
        BtnBindChangeEvent(promoteBtn, () => ChangeRank(RerodeviIO.PromoteMemberMsg));
        BtnBindChangeEvent(demoteBtn, () => ChangeRank(RerodeviIO.DemoteMemberMsg));
        BtnBindChangeEvent(proLeaderBtn, AskToLead);
        BtnBindChangeEvent(kickBtn, () => AskToKick("Kick", "Are you sure to kick {0} Out of your legion", isBlocked: false));
        BtnBindChangeEvent(kbBtn, () => AskToKick("KICK_AND_BLACKLIST", "KICK_AND_BLACKLIST_HINT", isBlocked: true));
        BtnBindChangeEvent(emailBtn, WriteLetter);
    }

    void AskToKick(string title, string question, bool isBlocked) => TipTools.Ask(title, question, () => Kick(isBlocked), nameLabel.Text);

    void AskToLead()
    {
        var words = TextTool.Instance;
        var question = words.Text("Are you sure to promote {0} to {1}", nameLabel.Text, words.LanguageForUI("Commander"));
        var consequence = words.LanguageForUI("And you will be demoted.");
        TipTools.Ask("Promote", question + " " + consequence, () => ChangeRank(RerodeviIO.PromoteMemberLeaderMsg));
    }

    protected override void Load()
    {
        shown.Active = false;
        var wanted = Id;
        if (wanted == Owner.id) Fill(Owner);
        else RerodeviIO.GetUserInfo(player => { if (this.IsAlive() && Id == wanted) Fill(player); }, wanted);
    }

    void Fill(Player player)
    {
        if (string.IsNullOrEmpty(player.id))
        {
            Back();
            return;
        }
        shown.Active = true;
        nameLabel.Text = TextTool.Instance.Filter(player.name, out _);
        tagLabel.Text = player.tag;
        badgeIcon.SpriteName = GameConfig.FlagUIFilter("Flag", player.region);
        var level = player.crew.caption.level;
        labelLevel.Text = level > 0 ? TextTool.Instance.LanguageForUI("Lv.") + Digits(level) : "";
        arenaIcon.SpriteName = "top_arena_" + Digits(player.arena);
        scoreLabel.Text = Digits(player.score);
        highestTrophiesLabel.Text = Digits(player.statistic.score);
        mvpLabel.Text = Digits(player.statistic.mvp);
        winsLabel.Text = Digits(player.statistic.win);
        clanId = player.clan ?? "";
        clanSelectBtn.Object.Active = clanId.Length > 0;
        clanNameLabel.Text = TextTool.Instance.Filter(player.clanName, out _);
        ShowShip(player.dock);
        ShowRank(player);
    }

    void ShowShip(Dock dock)
    {
        var index = dock.current;
        if (!HasShip(index) || index >= dock.ships.Count) return;
        var ship = dock.ships[index];
        curShip.SetText(ShipName(index));
        curShipPic.Path = mirror.Path = "art/Ships#" + ShipImg(index);
        curShipIcon.SpriteName = ShipTypeImg(index);
        curShipLevelIcon.SpriteName = ShipLvImage(index, ship.level);
        curShipPower.Text = Digits(GetCurrentShipPower(ship.active, index, ship.level));
        SetShipStar(index, itemStar);
        var (top, bottom) = waters[ShipQuality(index)];
        (ground.GradientTop, ground.GradientBottom) = (Color.FromRgb(top), Color.FromRgb(bottom));
        rim.Color = Color.Lerp(Color.FromRgb(top), Color.White, 0.5f);
    }

    /// <summary>Shows the player's rank, and the keys that the own rank gives over it.</summary>
    void ShowRank(Player player)
    {
        var ranks = JobAdapter.Instance;
        clanJobLabel.SetText(ranks.GetJobName(player.job));
        var isSelf = player.id == Owner.id;
        var isMate = !isSelf && clanId.Length > 0 && clanId == Owner.clan;
        demoteBtn.Object.Active = isMate && ClanRank.MayMove(Owner.job, player.job, ClanRank.Below(player.job));
        promoteBtn.Object.Active = isMate && ClanRank.MayMove(Owner.job, player.job, ClanRank.Above(player.job));
        kickBtn.Object.Active = kbBtn.Object.Active = isMate && ranks.AllowSetting(Owner.job) && ranks.IsRecruit(player.job);
        proLeaderBtn.Object.Active = isMate && ranks.IsLeader(Owner.job) && ranks.IsCo_Leader(player.job);
        emailBtn.Object.Active = !isSelf && Owner.clientConfig.enableSendMail;
        if (Owner.extData.CheckIsVip()) RestoreSprite(emailBtn.Transform, false);
        else DisableSprite(emailBtn.Transform, false);
        PlaceKeys();
    }

    /// <summary>Two on a line; one that is left over takes a whole line.</summary>
    void PlaceKeys()
    {
        var shownKeys = keys.Children.Where(static key => key.Object.Active).ToList();
        for (var i = 0; i < shownKeys.Count; i++)
        {
            var isAlone = i % 2 == 0 && i == shownKeys.Count - 1;
            var (column, line) = (i % 2, i / 2);
            shownKeys[i].LocalPosition = new(isAlone ? 0 : (column - 0.5f) * (keySize.X + KeyGap), -line * (keySize.Y + KeyGap), 0);
            shownKeys[i].Object.Get<Sprite>()!.Width = isAlone ? keySize.X * 2 + KeyGap : keySize.X;
        }
    }

    void ChangeRank(Action<Action<Player>?, string, string> request)
    {
        hasChanged = true;
        var wanted = Id;
        request(player => { if (this.IsAlive() && Id == wanted) ShowRank(player); }, Owner.id, wanted);
    }

    void Kick(bool isBlocked)
    {
        hasChanged = true;
        RerodeviIO.KickMemberMsg(static () => ClanWindowMag.inst?.ClearWindow(), Owner.id, Id, isBlocked);
    }

    void WriteLetter()
    {
        if (!Owner.extData.CheckIsVip())
        {
            ShowLabelWarn("MAIL_NEED_VIP");
            return;
        }
        ShowOut();
        masterControl.WriteLetter(Id, nameLabel.Text, Transform.Parent, () => { if (this.IsAlive() && ClanWindowMag.inst?.curWindow == this) ShowIn(); });
    }
}
