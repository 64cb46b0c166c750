using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>Masks words that must not be read, where a build wants that of texts that come in as well.</summary>
public static class ChatFilter
{
    public static void Filter(this BaseMsg line)
    {
        if (!GameConfig.LANGUAGE_FILTER) return;
        line.name = Clean(line.name);
        switch (line)
        {
            case ChatMsg said: said.msg = Clean(said.msg)!; break;
            case SysMsg news: news.msg.name = Clean(news.msg.name)!; break;
            case AskLegionMsg ask: ask.msg.name = Clean(ask.msg.name)!; break;
            case BattleResultMsg result: foreach (var player in result.msg.players) player.name = Clean(player.name)!; break;
            case TeamBattleMsg { teamData: { } team }: foreach (var member in team.Values) member.name = Clean(member.name); break;
        }

        static string? Clean(string? text) => text == null ? null : TextTool.Instance.Filter(text, out _);
    }
}
