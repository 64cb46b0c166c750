/*
 * Keeps the list of chat lines in step with the server and with the rows on screen. Load fetches
 * the lines after msgIdx and hands them to AddChat, which drops outdated ones, applies those that
 * close or change others, and reports through the actions. Follow only notes push news; Step turns
 * the notes into requests and row updates, and removes lines whose time is up. Indexes given to
 * the view are positions in chatMsgList, so a change to that list must be reported at once.
 */
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>
/// The lines of the earlier chat, the oldest first. It lives with its tab: fetches what is new, lets lines close one another,
/// and tells of each change by its place.
/// </summary>
public sealed class ClanFeed(Player player)
{
    const int maxMsgNum = 400;

    /// <summary>
    /// Ids whose progress is still to be asked for: members with a request, and teams. Step empties
    /// both.
    /// </summary>
    readonly List<string> donateList = [], teamList = [];
    readonly List<DonateReceive> donateRevMsg = [];
    readonly List<int> teamRemoveIdx = [];
    /// <summary>
    /// isAnyNewMsg is cleared before a fetch, so news that comes during it leads to another;
    /// isReceivingMsg makes Step wait for the reply first.
    /// </summary>
    bool isReceivingMsg, isAnyNewMsg;

    public List<BaseMsg> chatMsgList { get; } = [];
    /// <summary>No team can be gathered now.</summary>
    public bool TeamBattleLock { get; private set; }
    /// <summary>The number of the newest line.</summary>
    public int msgIdx { get; private set; }

    public Action<List<BaseMsg>>? addAction, updateAction;
    /// <summary>Hears the place of the first line that has gone, and how many went.</summary>
    public Action<int, int>? removeAction;
    public Action? clearAction;

    public void ClearChatList()
    {
        chatMsgList.Clear();
        clearAction?.Invoke();
        msgIdx = 0;
    }

    /// <summary>Fetches what has come since the last line.</summary>
    /// <param name="loaded">Hears when it is there.</param>
    public void Load(Action? loaded = null)
    {
        (isReceivingMsg, isAnyNewMsg) = (true, false);
        RerodeviIO.GetChatMsg((lines, last) =>
        {
            isReceivingMsg = false;
            // The stream has begun anew.
            if (lines is { Count: 0 } && last < msgIdx) ClearChatList();
            // A null reply counts as no lines, and lines that Read gives as null are dropped.
            AddChat([.. (lines ?? []).Select(ChatLine.Read).OfType<BaseMsg>()]);
            loaded?.Invoke();
        }, player.clan, msgIdx + 1);
    }

    /// <summary>Takes in lines, and lets them close or change those that are there.</summary>
    public void AddChat(List<BaseMsg> msgList)
    {
        var fresh = msgList.Where(msg => msg.idx > msgIdx).OrderBy(static msg => msg.idx).DistinctBy(static msg => msg.idx).ToList();
        if (fresh.Count == 0) return;
        // Moves on before any line is refused, so that refused ones aren't asked for again.
        msgIdx = fresh[^1].idx;
        var (removeIdx, removeTeamBattle, battleTeam) = (new HashSet<int>(), new HashSet<string?>(), new HashSet<string?>());
        // Admit fills the three sets as it goes, so it must see the whole batch before IsClosed is
        // used: an answer may close a question that came earlier in the same batch.
        fresh.RemoveAll(msg => !Admit(msg));
        fresh.RemoveAll(IsClosed);
        RemoveWhere(IsClosed);
        foreach (var team in fresh.OfType<TeamBattleMsg>()) team.isBattle = battleTeam.Contains(team.teamId);
        var changed = chatMsgList.FindAll(msg => msg is TeamBattleMsg { isBattle: false } team && battleTeam.Contains(team.teamId));
        foreach (var team in changed.Cast<TeamBattleMsg>()) team.isBattle = true;
        chatMsgList.AddRange(fresh);
        foreach (var msg in fresh)
        {
            if (msg is RequestMsg && !donateList.Contains(msg.id!)) donateList.Add(msg.id!);
            if (msg is TeamBattleMsg team) teamList.Add(team.teamId!);
        }
        addAction?.Invoke(fresh);
        updateAction?.Invoke(changed);
        if (chatMsgList.Count > maxMsgNum) Remove(0, chatMsgList.Count - maxMsgNum);

        bool IsClosed(BaseMsg msg) => removeIdx.Contains(msg.idx) || msg is TeamBattleMsg team && removeTeamBattle.Contains(team.teamId);

        bool Admit(BaseMsg msg)
        {
            switch (msg)
            {
                case RequestMsg: return !IsOlder(msg, GameConfig.RequestTime);
                case AskLegionMsg { status: (int)AskChallengeStatus.create }: return !IsOlder(msg, GameConfig.AskTime);
                // Only answers get here, as the arm above takes the questions. They close the line
                // at msgIdx, and stay as lines themselves while their status is below overtime.
                case AskLegionMsg answer:
                    removeIdx.Add(answer.msgIdx);
                    return answer.status < (int)AskChallengeStatus.overtime;
                case TeamBattleMsg { status: (int)TeamBattleStatus.CREATE }: return !IsOlder(msg, GameConfig.TeamBattleDestroyTime);
                // A start gets no line of its own; it marks the team's line through battleTeam.
                case TeamBattleMsg { status: (int)TeamBattleStatus.START } team:
                    battleTeam.Add(team.teamId);
                    GameCore.Instance.StartTeamBattle(team.teamId!);
                    return false;
                case TeamBattleMsg team:
                    removeIdx.Add(team.msgIdx);
                    return false;
                case BattleResultMsg result:
                    removeTeamBattle.Add(result.teamId);
                    return true;
                default: return true;
            }
        }
    }

    /// <summary>
    /// A line is too old at the limit itself: with ts 1000 and a limit of 300, from 1300 on.
    /// </summary>
    static bool IsOlder(BaseMsg msg, long limit) => GameTime.getTime() - msg.ts >= limit;

    void Remove(int start, int count)
    {
        chatMsgList.RemoveRange(start, count);
        removeAction?.Invoke(start, count);
    }

    void RemoveWhere(Predicate<BaseMsg> isOver)
    {
        // Runs backwards, so that a removal doesn't shift lines still to be checked and the index
        // reported fits the rows at that moment.
        for (var i = chatMsgList.Count - 1; i >= 0; i--)
        {
            if (!isOver(chatMsgList[i])) continue;
            if (chatMsgList[i] is TeamBattleMsg { teamId: { } team }) GameCore.Instance.LeaveTeam(team);
            Remove(i, 1);
        }
    }

    /// <summary>Marks a line that is to go.</summary>
    public void AddTeamRemoveIdx(int idx) => teamRemoveIdx.Add(idx);

    /// <summary>Removes a member's wishes that are newer than a line.</summary>
    public void AutoRemoveClosedRequest(string removeId, int msgIdx) =>
        RemoveWhere(msg => msg is RequestMsg && msg.id == removeId && msg.idx > msgIdx);

    /// <summary>Takes in what the push channel tells.</summary>
    public void Follow(BatAction news)
    {
        switch (news.GetCurrentOrder())
        {
            case PushEvents.NEW_MSG or PushEvents.CHECK_IN: isAnyNewMsg = true; break;
            case PushEvents.NEW_DONATE: donateRevMsg.Add(news.Read<DonateReceive>()!); break;
            case PushEvents.REFRESH_TEAM: teamList.Add(news.GetId()); break;
        }
    }

    /// <summary>Once a frame while the tab is open.</summary>
    public void Step(ChatPanelView view)
    {
        if (donateList.Count > 0) AskRequests(view);
        if (teamList.Count > 0) AskTeams(view);
        // News may be quicker than the line that they are about.
        donateRevMsg.RemoveAll(news => TellProgress(view, news, keepOwn: true) || GameTime.getTime() - news.ts >= GameConfig.RequestTime);
        // A team whose battle has begun is measured against TeamBattleDestroyTime, one that is
        // still gathering against TeamBattleTime.
        RemoveWhere(msg => msg.destory || teamRemoveIdx.Contains(msg.idx) || msg switch
        {
            TeamBattleMsg team => IsOlder(team, team.isBattle ? GameConfig.TeamBattleDestroyTime : GameConfig.TeamBattleTime),
            AskLegionMsg => IsOlder(msg, GameConfig.AskTime),
            RequestMsg => IsOlder(msg, GameConfig.RequestTime),
            _ => false,
        });
        // Marks last for one Step, whether or not a line had that number.
        teamRemoveIdx.Clear();
        if (isAnyNewMsg && !isReceivingMsg) Load();
    }

    void AskRequests(ChatPanelView view)
    {
        // ToList is needed: the filter is lazy and would otherwise run after donateList has been
        // emptied.
        var asked = chatMsgList.OfType<RequestMsg>().Where(request => donateList.Contains(request.id!)).ToList();
        donateList.Clear();
        RerodeviIO.N_ListDonateMsg((received, ts) =>
        {
            foreach (var one in received ?? [])
            {
                one.ts = ts;
                TellProgress(view, one, keepOwn: false);
            }
        }, player.id, asked);
    }

    /// <summary>False while the member's wish isn't there.</summary>
    bool TellProgress(ChatPanelView view, DonateReceive news, bool keepOwn)
    {
        var index = chatMsgList.FindLastIndex(msg => msg is RequestMsg && msg.id == news.id);
        if (index < 0) return false;
        // Push news goes on with a donate of -1 in place of its own figure. The row is updated
        // before a request with nothing left to give is removed, while index still fits.
        view.UpdateRequestBox(index, news.id, news.count, keepOwn ? -1 : news.donate, news.ts);
        if (news.count <= 0) Remove(index, 1);
        return true;
    }

    void AskTeams(ChatPanelView view)
    {
        // Held until the reply comes, even an empty one; ClanPanel offers no ship choice
        // meanwhile.
        TeamBattleLock = true;
        RerodeviIO.N_GetTeamsMsg(reply =>
        {
            TeamBattleLock = false;
            foreach (var team in reply?.teams ?? []) view.UpdateTeamBattleBox(chatMsgList.FindLastIndex(msg => msg is TeamBattleMsg { teamId: var id } && id == team.teamId), team.teamId, team.teamData, GameTime.getTime());
        }, player.id, [.. teamList.Distinct()]);
        teamList.Clear();
    }
}
