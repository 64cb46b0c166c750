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
        if (!Game.PlayUntil(() => Game.Stage.SceneName == "NewOutside")) throw new InvalidOperationException("The road ended in " + Game.Stage.SceneName);
        Game.SkipNotices();
        Await(ChatSocket.Instance.IsOpen, "The push channel stays closed");
    }

    public DrivenGame Game { get; }
    public static Player Me => GameCore.Instance.pd!;
    public static string Id => Me.id;

    public static LaunchSettings Settings(string data, Uri server, string account) =>
        LaunchSettings.Read(Content.Default(), "--data", data, "--server", server.ToString(), "--account", account);

    /// <summary>Asks for something that must not be refused.</summary>
    public T Get<T>(Action<Action<T>> request) where T : class
    {
        var reply = Game.Ask(request);
        return reply is null or BaseRes { success: false } ? throw new InvalidOperationException($"No {typeof(T).Name} came") : reply;
    }

    /// <summary>Waits for what other players do.</summary>
    protected void Await(Func<bool> condition, string otherwise)
    {
        if (!Game.Await(condition)) throw new InvalidOperationException(otherwise);
    }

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
        if (Game.Hand.Find(Legion + "NameLabel").Get<Label>()!.Text != name) throw new InvalidOperationException($"{name} can't be found");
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
    protected T Await<T>(Func<T, bool> which, string otherwise) where T : N_BaseBox
    {
        T? found = null;
        Await(() => (found = Boxes<T>().FirstOrDefault(which)) != null, otherwise);
        return found!;
    }

    protected RoomModule Room => Game.Stage.FindAny<RoomModule>()!;

    protected void TypePassword(string confirm) => Press("GridNum/0", "GridNum/4", "GridNum/7", "GridNum/1", "PopPassword(Clone)/SpriteBg/" + confirm);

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
        string? line = null;
        Await(() => (line = Room.wrapNotice.boxes.Select(static row => (string)row.baseMsg).LastOrDefault(text => text.Contains("[-]" + beginning, StringComparison.Ordinal))) != null, $"Nobody says \"{beginning}\" in the room");
        return long.Parse(line!.Split(Stamp)[1]);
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
        var line = (ChatMsg)Await<N_ChatBox>(box => box.rawData is ChatMsg { idx: var number } said && number > heard && said.id != Id && said.msg.StartsWith(beginning, StringComparison.Ordinal),
            $"Nobody says \"{beginning}\"").rawData!;
        heard = line.idx;
        var said = line.msg.Split(Stamp);
        return (said[0][beginning.Length..], line, long.Parse(said[1]));
    }

    /// <summary>Fights until the battle is over, beside the other player if one is named.</summary>
    /// <param name="begun">Runs once the battle does.</param>
    protected void Fight(string? beside, Action? begun = null)
    {
        var helmsman = new Helmsman(Game);
        Sail(static () => GameCore.Instance.battle is { state: BattleState.RUN_GAME });
        if (beside != null && !ReadyGameData.Instance.playerInfos.Exists(player => player.prepare_info?.user_data.nickname == beside)) throw new InvalidOperationException(beside + " is in another battle");
        begun?.Invoke();
        Sail(() => Game.Stage.SceneName == "NewOutside");

        void Sail(Func<bool> isDone) => Await(() =>
        {
            helmsman.Play();
            return isDone();
        }, "The battle comes to a halt");
    }

    /// <summary>Takes another ship than the last time into the battle that waits.</summary>
    protected void ChooseAnotherShip()
    {
        SelectShipPanel? choice = null;
        Await(() => (choice = Game.Stage.FindAny<SelectShipPanel>()) is { selectShipIndex: >= 0 }, "Nobody may choose a ship");
        var last = choice!.selectShipIndex;
        var card = choice.scrollShip.Transform.Find("GridShip")!.Children.First(card => card.Name != BasePanel.Digits(last));
        choice.scrollShip.SpringTo(0);
        Game.Play(1);
        Press($"ScrollShip/GridShip/{card.Name}/ItemSelect");
        Await(() => choice.selectShipIndex != last, "The server doesn't hear which ship is wanted");
    }
}
