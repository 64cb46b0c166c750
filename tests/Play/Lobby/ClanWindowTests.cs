using Tessarn.Game.Ui.Windows;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Clans and players over any screen of the lobby.</summary>
public class ClanWindowTests : LobbyTest
{
    const string Window = "ClanWindow(Clone)/SpriteBg/", Player = "PlayerWindow(Clone)/SpriteBg/";

    static ClanWindowMag Windows => ClanWindowMag.inst!;
    Clan OwnClan => Harbour.World.Clans.Find(Me.clan)!;

    void Begin(string account)
    {
        game = StartInLobby("--account", account);
        game.Play(2);
    }

    void Show(ClanWindowType type, string id)
    {
        Windows.OpenWindow(type, id);
        game.Play(1);
    }

    string Member(int job) => OwnClan.members.First(member => member.Value.job == job).Key;

    [Fact]
    public void One_comes_back_to_what_one_saw_before()
    {
        Begin("rich");
        var (own, other) = (Me.clan, OnServerNewClan("Iron Tide"));
        var (ines, bram) = (Member(ClanRank.ViceCommander), Member(ClanRank.Regular));
        Show(ClanWindowType.Clan, own);
        Show(ClanWindowType.Clan, other);
        Assert.Equal("Iron Tide", Text(Window + "Shown/NameLabel"));
        Tap(Window + "BackWindowBtn");
        Assert.Equal(Me.clanName, Text(Window + "Shown/NameLabel"));

        Show(ClanWindowType.Player, ines);
        Show(ClanWindowType.Clan, other);
        Show(ClanWindowType.Player, bram);
        // Nobody gets deeper than two of a kind.
        Show(ClanWindowType.Clan, own);
        Assert.Equal([(ClanWindowType.Clan, own), (ClanWindowType.Player, ines), (ClanWindowType.Clan, own)], Windows.windowQueue.Select(static slot => (slot.type, slot.id)));
        game.Hand.Strike(Engine.Input.Key.Escape);
        game.Play(1);
        Assert.Equal("Ines K", Text(Player + "Shown/NameLabel"));
        Tap(Player + "CloseWindowBtn");
        Tap(Window + "CloseWindowBtn");
        Assert.Null(Windows.curWindow);
        Assert.Empty(game.Faults);
    }

    string OnServerNewClan(string name, Action<Clan>? change = null)
    {
        var id = "";
        Harbour.Lobby.Do(() =>
        {
            var clan = ClanMembers.New(Harbour.World, name, "US");
            change?.Invoke(clan);
            id = clan.id;
        });
        return id;
    }
}
