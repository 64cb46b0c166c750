using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Root;

// Trophies and the league they belong to. A battle's change is played league by league.
public sealed partial class TopInfo
{
    /// <summary>The trophies that the bar shows.</summary>
    public int scoreRecord;

    static List<ArenaProperty> Leagues => ShipOutsideDB.shipOutside!.arenaInfo;
    ProgressBar Progress => menuArena.Child<ProgressBar>("ProgressArena");

    void ShowLeague(int league) => SetArenaImage(menuArena.Child<Transform>("ArenaIcon"), league);

    public void RefreshArena()
    {
        menuArena.Child<SceneObject>("ItemArenaChange/ArenaUp").Active = menuArena.Child<SceneObject>("ItemArenaChange/ArenaDown").Active = false;
        ShowLeague(Owner.arena - News.League.arenaUp);
    }

    /// <summary>The end of a season has changed trophies and league.</summary>
    public void RefreshArenaByLeague(int score, int arena)
    {
        if (score == Owner.score) return;
        Owner.UpdateLeagueArenaInfo(score, arena);
        RefreshArena();
        RefreshScoreNotPlay(-1);
        RefreshScoreProgress(News.League.arenaUp);
    }

    /// <param name="v">Below 0 for the player's trophies before a change that is still to be played.</param>
    public void RefreshScoreNotPlay(int v) => ShowScore(v < 0 ? Owner.score - News.Bars.scoreChangeByBattle : v);

    void ShowScore(int score)
    {
        scoreRecord = score;
        menuArena.Child<Label>("LabelNum").Text = Digits(score);
    }

    /// <summary>How far it is to the next league.</summary>
    /// <param name="arenaDiff">How many leagues below the player's the bar stands.</param>
    public void RefreshScoreProgress(int arenaDiff)
    {
        var league = Owner.arena - arenaDiff;
        if (league + 1 >= Leagues.Count)
        {
            Progress.Value = 1;
            return;
        }
        var (from, to) = (Leagues[league].arena, Leagues[league + 1].arena);
        Progress.Value = (float)(scoreRecord - from) / (to - from);
    }

    /// <summary>What the last battle has brought, now that the player looks.</summary>
    public void PlayWinGoldOrScore()
    {
        List<Vector3> middle = [masterControl.markCenter!.Position];
        if (News.Bars.goldAddByBattle > 0 || News.Bars.goldAddByTask > 0)
        {
            News.Bars.goldAddByBattle = News.Bars.goldAddByTask = 0;
            RefreshGold(middle);
        }
        if (News.Bars.scoreChangeByBattle > 0) RefreshScore(middle);
        if (News.Bars.scoreChangeByBattle < 0) Restart(CountDown(), "score");
        News.Bars.scoreChangeByBattle = 0;
    }

    public void RefreshScore(List<Vector3>? from = null) => Restart(CountUp(StartOf(from)), "score");

    IEnumerator<Wait> CountUp(Vector3 from)
    {
        var rises = Math.Max(0, TakeArenaUp());
        var gain = Owner.score - scoreRecord;
        var effect = menuArena.Child<SceneObject>("ParticleEffect");
        if (gain > 0)
        {
            UIRevRes.ShowTrophiesRev(GetMoveNum(gain), from, effect.Transform.Position, FlySpread, FlyTime, FlyDelay);
            yield return Wait.Seconds(Arrives);
            effect.Restart();
            yield return Wait.Seconds(0.1f);
            AudioTools.Instance.PlayOE("BullionRecharge");
            var before = scoreRecord;
            foreach (var share in Clock.Through(CountTime))
            {
                ShowScore(before + (int)((Owner.score - before) * share));
                RefreshScoreProgress(rises);
                while (Progress.Value >= 1 && rises > 0)
                {
                    RefreshScoreProgress(--rises);
                    ShowChange("ArenaUp", rises, 0.6f);
                }
                yield return Wait.FrameEnd;
            }
        }
        effect.Active = false;
    }

    IEnumerator<Wait> CountDown()
    {
        var drops = Math.Min(0, TakeArenaUp());
        var top = Leagues[Owner.clientConfig.arenaLevel].arena;
        var before = scoreRecord;
        foreach (var share in Clock.Through(CountTime))
        {
            ShowScore(before + (int)((Owner.score - before) * share));
            RefreshScoreProgress(drops);
            while (drops < 0 && (Progress.Value <= 0 || Progress.Value >= 1 && scoreRecord < top))
            {
                RefreshScoreProgress(++drops);
                ShowChange("ArenaDown", drops, 0.3f);
            }
            yield return Wait.FrameEnd;
        }
    }

    static int TakeArenaUp()
    {
        var change = News.League.arenaUp;
        News.League.arenaUp = 0;
        return change;
    }

    /// <summary>The badge of one league gives way to the next.</summary>
    void ShowChange(string effect, int left, float until) =>
        Restart(Change(menuArena.Child<SceneObject>("ItemArenaChange/" + effect), left, until), effect);

    IEnumerator<Wait> Change(SceneObject effect, int left, float until)
    {
        effect.Active = false;
        yield return Wait.FrameEnd;
        effect.Active = true;
        yield return Wait.Seconds(until);
        ShowLeague(Owner.arena - left);
        yield return Wait.Seconds(0.9f);
        effect.Active = false;
    }
}
