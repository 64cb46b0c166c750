using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>The tabs of the clan's pages. A row holds those that the player can use.</summary>
public sealed class ClanSelector : BasePanel
{
    static readonly (ClanPanelType Page, string Tab)[] tabs =
    [
        (ClanPanelType.Chat, "ChatBtn"), (ClanPanelType.Search, "SearchBtn"), (ClanPanelType.Challenge, "ChallengeBtn"),
        (ClanPanelType.Clans, "ClanBtn"), (ClanPanelType.Create, "CreateBtn"),
        (ClanPanelType.Blacklist, "BlacklistBtn"),
    ];

    Player? player;

    public void Init(Player player, Action<ClanPanelType> chosen)
    {
        this.player = player;
        foreach (var (page, name) in tabs)
            if (FindChild(Transform, name) is { } tab) BtnBindEvent(EventTrigger.Get(tab.Object), () => chosen(page));
        Select(ClanPanelType.None);
    }

    public void Select(ClanPanelType type)
    {
        foreach (var (page, name) in tabs)
            if (FindChild(Transform, name)?.Object.Get<Sprite>() is { } tab) tab.SpriteName = page == type ? "shop_menu_p" : "shop_menu_n";
    }

    protected override void Step()
    {
        if (player == null) return;
        if (FindChild(Transform, "BlacklistBtn") is { } blacklist) blacklist.Object.Active = JobAdapter.Instance.AllowSetting(player.job);
        if (FindChild(Transform, "ChallengeBtn/SpriteMark") is { } mark) mark.Object.Active = News.Challenge.challengeListRefresh;
    }
}
