using System.Text;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>Measures how many frames a second are drawn, and holds the figures that the profiler shows over a battle.</summary>
public sealed class ShowFps : Component
{
    const float f_UpdateInterval = 0.5f;

    public static ShowFps? instance;
    public static float f_Fps;
    /// <summary>Every measurement since the component started, in whole frames.</summary>
    static List<float> fpsList = [];

    public string gTime = "";
    Dictionary<string, int> dic = [];
    double f_LastInterval;
    int i_Frames;

    protected override void Start()
    {
        f_LastInterval = Clock.RealTime;
        instance = this;
        fpsList = [];
    }

    /// <summary>What is remembered here keeps its whole battle in memory.</summary>
    protected override void Destroyed() { if (instance == this) instance = null; }

    protected override void Step()
    {
        i_Frames++;
        var now = Clock.RealTime;
        if (now <= f_LastInterval + f_UpdateInterval) return;
        f_Fps = (float)(i_Frames / (now - f_LastInterval));
        (i_Frames, f_LastInterval) = (0, now);
        fpsList.Add((int)f_Fps);
    }

    public void InitDic(Dictionary<string, int> dics) => dic = dics;
    public void UpdateDic(Dictionary<string, int> dics) { foreach (var (key, value) in dics) dic[key] = value; }
    public static int GetAvgFps() => fpsList.Count == 0 ? 0 : (int)fpsList.Average();

    public string dumpText()
    {
        if (!GameConfig.SHOWPROFILER) return "";
        var text = new StringBuilder();
        Line("Time", gTime);
        Line("remoteStop", BattleContext.Current.RemoteStop);
        foreach (var (key, value) in dic) Line(key, value);
        return text.ToString();

        void Line(string name, object value) => text.Append("\n[ECE058]").Append(name).Append(": ").Append(value).Append("[-]");
    }
}
