using System.Diagnostics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Rooms;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Evening;

/// <summary>A player in the lobby without a window, who asks for things as the screens do.</summary>
class Guest
{
    /// <summary>Stands between a line of chat and the moment in which it was written: all processes of a machine share that clock.</summary>
    const string Stamp = " @";
    protected const string Legion = "ClanWindow(Clone)/SpriteBg/Shown/", Yes = "KTD-dailog/SpriteBg/BtnRetry";

    int heard;

    public Guest(LaunchSettings settings)
    {
        Game = new(settings);
        var hasArrived = Game.PlayUntil(() => Game.Stage.SceneName == "NewOutside");
        Need(hasArrived, "The road ended in " + Game.Stage.SceneName);
        Game.SkipNotices();
        Await(ChatSocket.Instance.IsOpen, "The push channel stays closed");
    }

    public DrivenGame Game { get; }
    public static Player Me => GameCore.Instance.pd!;
    public static string Id => Me.id;

    public static LaunchSettings Settings(string data, Uri server, string account) =>
        LaunchSettings.Read(Content.Default(), "--data", data, "--server", server.ToString(), "--account", account);

    /// <summary>Ends the evening if something isn't as it has to be.</summary>
    public static void Need(bool holds, string otherwise)
    {
        if (!holds) throw new InvalidOperationException(otherwise);
    }

    /// <summary>Goes home from a game in which nothing went wrong.</summary>
    public void Leave()
    {
        Need(Game.Faults.Count == 0, string.Join('\n', Game.Faults));
        ChatSocket.Instance.Close();
    }

    /// <summary>Waits for what other players do.</summary>
    protected void Await(Func<bool> condition, string otherwise) => Need(Game.Await(condition), otherwise);

    /// <summary>Looks for something until it is there.</summary>
    protected T Seek<T>(Func<T?> look, string otherwise) where T : class
    {
        T? found = null;
        Await(() => (found = look()) != null, otherwise);
        return found!;
    }

    /// <summary>What a label says.</summary>
    protected string Read(string label) => Game.Hand.Find(label).Get<Label>()!.Text;

    /// <summary>Presses one button after the other.</summary>
    protected void Press(params ReadOnlySpan<string> buttons)
    {
        foreach (var button in buttons)
        {
            Game.Hand.Tap(button);
            Game.Play(1);
        }
    }

    /// <summary>Scrolls to a row of a list and presses a button of it.</summary>
    protected void PressIn(Transform row, string button)
    {
        var list = row.Object.GetAbove<ScrollView>()!;
        list.Position = Math.Clamp(-row.LocalPosition.Y, 0, list.Range);
        row.Object.Name = "Chosen";
        Press("Chosen/" + button);
        if (row.IsAlive()) row.Object.Name = "Done";
    }

    N_ChatPanelView Chat => Game.Stage.FindAny<N_ChatPanelView>()!;
    IEnumerable<T> Boxes<T>() where T : N_BaseBox => Chat.table.Transform.Children.Select(static box => box.Object.Get<T>()).OfType<T>();

    protected void OpenChat()
    {
        // The bars come in first.
        Game.Play(2);
        // Whatever parts neighbours have given meanwhile is told first.
        if (Game.Stage.FindAny<ReceivePop>() != null) Press("PopReceive(Clone)/SpriteBg/Front/BtnClose");
        Press("BtnLegion");
        Await(() => Chat.OrNull()?.sendBtn.Object.Active == true, "The chat does not open");
    }

    protected void LeaveLegion() => Press("InfoBtn", Legion + "LeaveClanBtn", Yes);

    /// <summary>Looks for a legion by its name, from the list of them all, and opens its window.</summary>
    protected void FindLegion(string name)
    {
        Write("SearchPanelView/Top/SearchInput", name);
        Press("SearchPanelView/List/Content/ClanBox(Clone)/Box");
        Need(Read(Legion + "NameLabel") == name, $"{name} can't be found");
    }

    /// <summary>Fills in a field.</summary>
    protected void Write(string field, string text)
    {
        Game.Hand.Tap(field);
        Game.Hand.Type(text);
        Game.Hand.Strike(Key.Enter);
        Game.Play(1);
    }

    /// <summary>Waits for a box of the chat.</summary>
    protected T SeekBox<T>(Func<T, bool> which, string otherwise) where T : N_BaseBox => Seek(() => Boxes<T>().FirstOrDefault(which), otherwise);

    protected RoomModule Room => Game.Stage.FindAny<RoomModule>()!;
    IEnumerable<string> LinesInRoom => Room.wrapNotice.boxes.Select(static row => (string)row.baseMsg);

    protected void TypePassword(string confirm) =>
        Press("GridNum/0", "GridNum/4", "GridNum/7", "GridNum/1", "PopPassword(Clone)/SpriteBg/" + confirm);

    protected void SayInRoom(string text)
    {
        Game.Hand.Tap("ItemInRoom/BtnChat");
        Game.Hand.Type(text + Stamp + Stopwatch.GetTimestamp());
        Game.Hand.Strike(Key.Enter);
    }

    /// <summary>Waits for a line in the room.</summary>
    /// <returns>When it was written.</returns>
    protected long HearInRoom(string beginning)
    {
        // The speaker's name stands before it, in a colour of its own.
        var start = "[-]" + beginning;
        var line = Seek(
            () => LinesInRoom.LastOrDefault(text => text.Contains(start, StringComparison.Ordinal)),
            $"Nobody says \"{beginning}\" in the room");
        return long.Parse(line.Split(Stamp)[1]);
    }

    protected void Say(string text)
    {
        Game.Hand.Tap("DownPanel/ChatBtn");
        Game.Hand.Type(text + Stamp + Stopwatch.GetTimestamp());
        Game.Hand.Strike(Key.Enter);
    }

    /// <summary>Waits for a new line that another player writes.</summary>
    /// <returns>What it says after that beginning, who said it, and when.</returns>
    protected (string Text, ChatMsg Line, long At) Hear(string beginning)
    {
        var line = (ChatMsg)SeekBox<N_ChatBox>(box => box.rawData is ChatMsg chat && IsNew(chat), $"Nobody says \"{beginning}\"").rawData!;
        heard = line.idx;
        var said = line.msg.Split(Stamp);
        return (said[0][beginning.Length..], line, long.Parse(said[1]));

        bool IsNew(ChatMsg chat) => chat.idx > heard && chat.id != Id && chat.msg.StartsWith(beginning, StringComparison.Ordinal);
    }

    /// <summary>Fights until the battle is over, beside the other player if one is named.</summary>
    /// <param name="begun">Runs once the battle does.</param>
    protected void Fight(string? beside, Action? begun = null)
    {
        var helmsman = new Helmsman(Game);
        Sail(static () => GameCore.Instance.battle is { state: BattleState.RUN_GAME });
        Need(beside == null || Captains.Contains(beside), beside + " is in another battle");
        begun?.Invoke();
        Sail(() => Game.Stage.SceneName == "NewOutside");

        void Sail(Func<bool> isDone) => Await(() =>
        {
            helmsman.Play();
            return isDone();
        }, "The battle comes to a halt");
    }

    /// <summary>Who fights in the battle.</summary>
    protected static IEnumerable<string?> Captains =>
        ReadyGameData.Instance.playerInfos.Select(static player => player.prepare_info?.user_data.nickname);

    /// <summary>Takes another ship than the last time into the battle that waits.</summary>
    protected void ChooseAnotherShip()
    {
        var choice = Seek(() => Game.Stage.FindAny<SelectShipPanel>() is { selectShipIndex: >= 0 } open ? open : null, "Nobody may choose a ship");
        var last = choice.selectShipIndex;
        var card = choice.scrollShip.Transform.Find("GridShip")!.Children.First(card => card.Name != BasePanel.Digits(last));
        choice.scrollShip.SpringTo(0);
        Game.Play(1);
        Press($"ScrollShip/GridShip/{card.Name}/ItemSelect");
        Await(() => choice.selectShipIndex != last, "The server doesn't hear which ship is wanted");
    }
}
