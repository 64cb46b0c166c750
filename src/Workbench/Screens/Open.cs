using System.Reflection;
using System.Runtime.CompilerServices;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Screens;

/// <summary>
/// Opens each screen of the game as a player would find it: for the content check, for pictures and for tests. A screen is a
/// function called like its template, a folder of the lobby has a file here.
/// </summary>
static partial class Open
{
    /// <summary>All screens by their names.</summary>
    public static SortedList<string, Action<MasterControl>> All { get; } = new(
        typeof(Open).GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(static method => method.ReturnType == typeof(void))
            .ToDictionary(static method => method.Name, static method => method.CreateDelegate<Action<MasterControl>>()), StringComparer.Ordinal);

    /// <summary>
    /// Seconds until a new tab or scene stands, until its page has sent its questions to the servers, and until their answers fill its lists.
    /// </summary>
    const float Standing = 0.1f, Asking = 0.3f, Filled = 0.7f;

    /// <summary>Opens a tab as its button does, without the way in, and then a page of it or what may stand there.</summary>
    static void Tab(MasterControl lobby, int tab, Action<BasePanel>? then = null)
    {
        lobby.activeMP.OrNull()?.Object.DestroyNow();
        lobby.bottomMenu!.m_index = -1;
        lobby.bottomMenu.ForwardMenu(tab);
        if (then != null) lobby.After(Standing, () => then(lobby.activeMP!));
    }

    /// <summary>A page of the hall.</summary>
    static void Hall(MasterControl lobby, int page) => Tab(lobby, MasterControl.HALL_PANEL, tab => tab.ForwardSelectMenu(page));

    /// <summary>A view in the hall's place for what was chosen.</summary>
    static void InHall<T>(MasterControl lobby, string name, Action<T> show) where T : Component => Tab(lobby, MasterControl.HALL_PANEL, tab =>
    {
        var place = ((HallPanel)tab).itemRight;
        place.DestroyChildren();
        show(lobby.Create(name, place)!.Get<T>()!);
    });

    /// <summary>A page of the legion's tab.</summary>
    static void Page(MasterControl lobby, ClanPanelType page, Action? then = null) => Tab(lobby, MasterControl.LEGION_PANEL, tab =>
    {
        ((N_ClanPanel)tab).Select(page);
        then?.Invoke();
    });

    /// <summary>A row or another part of a screen, on the bare ground of the tabs.</summary>
    static T Alone<T>(MasterControl lobby, [CallerMemberName] string name = "") where T : Component
    {
        lobby.activeMP!.Object.Active = lobby.bottomMenu!.Object.Active = lobby.topInfo!.Object.Active = false;
        lobby.SwitchCamera(false);
        return Make<T>(lobby, name);
    }

    /// <summary>Makes a screen from the template that is called like the calling function.</summary>
    static T Make<T>(MasterControl lobby, [CallerMemberName] string name = "") where T : Component =>
        lobby.Stage.Content.Named(name)?.Instantiate(lobby.Transform)?.Get<T>()
        ?? throw new InvalidOperationException($"No template {name} makes a {typeof(T).Name}");

    /// <summary>Makes somebody of the player who has had these lessons and no other.</summary>
    static void HasHad(Player player, params ReadOnlySpan<string> lessons)
    {
        player.gameNewGuide = new('0', GameConfig.GUIDE_CODE);
        foreach (var lesson in lessons) player.SetGameGuide(lesson);
    }

    /// <summary>Who is there to be shown.</summary>
    static readonly (string Name, string Region)[] captains =
    [
        ("Marlow", "SE"), ("Ines K", "FR"), ("Okonkwo", "NG"), ("Bram", "NL"), ("Deepwater_77", "BR"),
        ("Halloran", "US"), ("Wiatr", "PL"), ("Corsaro", "IT"), ("Tamsin Grey", "GB"), ("Seo-yun", "KR"),
    ];

    /// <summary>One side at the end of a battle. The player is the third of the first.</summary>
    static IEnumerable<ResultData> Fleet(TEAM_TYPE team)
    {
        var isFirst = team == TEAM_TYPE.TEAM_1;
        for (var place = 0; place < 5; place++)
        {
            var ship = new PhysicsShipObj(new()
            {
                player_id = (uint)(place * 2 + (isFirst ? 1 : 2)),
                prepare_info = new() { team = team },
                static_info = new()
                {
                    user_data = new() { nickname = "Captain " + place, country = "SE" },
                    ship_data = new() { ship_id = (uint)place * 3, hp = 10000, level = 3 },
                    crew_data = new(),
                },
            }) { killCount = 5 - place, deadCount = place, assistCount = 2 };
            var score = new PB_TN_SC_PlayerScore { mvp_score = 100 - place };
            yield return new(ship, winMvp: 1, lossMvp: 2, score, GAME_MODE.GM_CapturePoint, ShipDB.maps[1].name) { isSelf = isFirst && place == 2 };
        }
    }

    /// <summary>What somebody who speaks the player's language would write.</summary>
    static string Written(string english, string chinese, string arabic) =>
        TextTool.Instance.currentLanguage switch { "zh" => chinese, "ar" => arabic, _ => english };

    static string Letter => Written(
        "Take these for the cruiser you are building. See you on the strait tonight, and bring the torpedoes! "
            + "We gather at eight behind the lighthouse, destroyers sail first.",
        "这些给你正在建造的巡洋舰。今晚海峡见，记得带上鱼雷！我们八点在灯塔后面集合，驱逐舰先走，你守住左翼。",
        "خذ هذه للطراد الذي تبنيه. نلتقي الليلة في المضيق، ولا تنس الطوربيدات! نجتمع عند الثامنة خلف المنارة، والمدمرات تبحر أولاً.");
}
