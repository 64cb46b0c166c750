using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>The clan's tab with its challenges and its blacklist.</summary>
public sealed class N_ClanPanel : ClanTab
{
    static readonly Vector3 modulePlace = new(162, 0, 0);

    public Transform chatPanelView = null!;
    public N_ChatPanelView chat = null!;

    protected override Transform ChatPage => chatPanelView;
    protected override void BeginChat() => chat.Init(masterControl!);
    protected override void ShowChat() => chat.ReposionScroll();
    protected override void Settle(bool isIn) => chat.Enabled = isIn && GameCore.Instance.HasClan();
    protected override ClanPanelType FirstPage => GameCore.Instance.CheckInChallenge() ? ClanPanelType.Challenge : ClanPanelType.Chat;

    protected override void OpenPage(ClanPanelType type)
    {
        switch (type)
        {
            case ClanPanelType.Challenge when Owner.deniedChallenge: (MakeModule("PanelLock", modulePlace) as LockPanel)?.ShowCloseChallenge(); break;
            case ClanPanelType.Challenge: MakeModule("ChallengeModule", modulePlace)?.Show(masterControl!); break;
            case ClanPanelType.Blacklist: MakeModule("BlacklistModule", modulePlace)?.Show(masterControl!); break;
            default: base.OpenPage(type); break;
        }
    }
}
