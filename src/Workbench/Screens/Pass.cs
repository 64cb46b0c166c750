using Tessarn.Game.Lobby.Pass;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void PopPass(MasterControl lobby)
    {
        var pass = lobby.player!.passport;
        (pass.passport_level, pass.level_progress, pass.gold_pass, pass.diamond_pass) = (12, 7, true, false);
        for (var i = 0; i < 10; i++) pass.claims[i] = true;
        Make<PassPop>(lobby).Show(lobby);
    }

    public static void PopPassNew(MasterControl lobby)
    {
        var pass = lobby.player!.passport;
        (pass.passport_level, pass.level_progress, pass.gold_pass, pass.diamond_pass) = (0, 0, false, false);
        Make<PassPop>(lobby, "PopPass").Show(lobby);
    }

    public static void PopPassLoading(MasterControl lobby)
    {
        var pass = Make<PassPop>(lobby, "PopPass");
        pass.Show(lobby);
        // The answer would come at once.
        pass.StopAll();
        (pass.passContent.Active, pass.passLoading.Active, pass.labelTime.Text) = (false, true, "");
    }

    public static void PopPassDone(MasterControl lobby)
    {
        var pass = lobby.player!.passport;
        (pass.passport_level, pass.level_progress) = (pass.claims.Count - 1, 0);
        for (var i = 0; i < pass.claims.Count; i++) pass.claims[i] = true;
        Make<PassPop>(lobby, "PopPass").Show(lobby);
    }

    public static void PopVIP(MasterControl lobby)
    {
        lobby.player!.extData.vip = new() { expire_ts = GameTime.getTime() + 2_000_000, next_ts = GameTime.getTime() + 40_000 };
        Make<VipPop>(lobby).Show(lobby, false);
    }

    public static void PopVIPClaimed(MasterControl lobby)
    {
        lobby.player!.extData.vip = new() { expire_ts = GameTime.getTime() + 2_000_000, next_ts = GameTime.getTime() + 40_000, is_claimed = true };
        Make<VipPop>(lobby, "PopVIP").Show(lobby, false);
    }

    public static void PopVIPNone(MasterControl lobby)
    {
        lobby.player!.extData.vip = null;
        Make<VipPop>(lobby, "PopVIP").Show(lobby, false);
    }
}
