using System.Text.RegularExpressions;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Services;

/// <summary>The texts of the player's language, and the filter for what players write.</summary>
public sealed partial class TextTool : KVSingleton<TextTool>
{
    public string currentLanguage = "en";
    readonly HashSet<Label> labels = [];
    Dictionary<string, string> laguageMap = [];
    string[] checkText = [];
    bool needFilter;

    [GeneratedRegex(@"\[.*?\]")] private static partial Regex Tags { get; }

    public void Init()
    {
        Label.Translate = static key => Instance.LanguageForUI(key)!;
        Label.Format = static (text, values) => Instance.FormatLanguage(string.Format(text, values));
        Label.Registered = static (label, isShown) => { if (isShown) Instance.AddListener(label); else Instance.RemoveListener(label); };
        checkText = LoadWords("dirtword");
    }

    /// <summary>Switches the word filter on; some players have a stricter list.</summary>
    public void SetFilter(bool b)
    {
        needFilter = true;
        checkText = LoadWords(b ? "dirtword_CN" : "dirtword");
    }

    // An entry that the mask itself contains would be masked for ever.
    static string[] LoadWords(string list) =>
        [.. (ResourceLoader.loadText(list) ?? "").Split('\r', '\n')
            .Where(static w => !string.IsNullOrWhiteSpace(w) && !w.Contains('*')).Select(static w => w.ToLowerInvariant())];

    public void ChangeLanguage(string lg, bool save)
    {
        currentLanguage = GameConfig.GAME_CONFIG_MODE == GameConfigMode.REVIEW ? "zh" : lg;
        var table = ResourceLoader.LoadLanguage(currentLanguage) ?? ResourceLoader.LoadLanguage(currentLanguage = "en");
        if (table != null) laguageMap = Read(table);
        foreach (var label in labels.ToArray()) if (label.IsAlive()) label.ChangeLanguge();
        if (save) TessarnFileMgr.Instance.SaveLanguage(currentLanguage);
    }

    static Dictionary<string, string> Read(List<Dictionary<string, string>> table)
    {
        var texts = new Dictionary<string, string>();
        foreach (var part in table)
            foreach (var (key, text) in part)
                if (!texts.TryAdd(key, text)) Outlog.Debug("key = " + key + " key.vaue = " + text + " has confilct key");
        return texts;
    }

    public void Refresh() => ChangeLanguage(currentLanguage, false);

    /// <summary>Remembers a choice; it takes effect when the game restarts.</summary>
    public void SetLanguage(string lg)
    {
        currentLanguage = lg;
        TessarnFileMgr.Instance.SaveLanguage(lg);
        LaunchSettings.Current.language = "";
    }

    /// <summary>The text of a key; a key without one is its own text.</summary>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(key))]
    public string? LanguageForUI(string? key) => key == null ? null : laguageMap.GetValueOrDefault(key, key);

    /// <summary>The text of a key with its values in place, for what is not a label of its own.</summary>
    public string Text(string key, params object?[] values) => Label.Fill(LanguageForUI(key), values);

    /// <summary>Arabic texts are shown without the colours of their parts.</summary>
    public string FormatLanguage(string str) => IsArabic() ? Tags.Replace(str, "") : str;

    public bool IsChinese() => currentLanguage == "zh";
    public bool IsArabic() => currentLanguage == "ar";

    public void AddListener(Label lb) => labels.Add(lb);
    public void RemoveListener(Label lb) => labels.Remove(lb);
    public void Clear() => labels.Clear();

    /// <summary>What a player wrote, fit to be shown to others.</summary>
    /// <param name="hasReplace">Something was masked, or nothing is left.</param>
    public string Filter(string? txt, out bool hasReplace)
    {
        hasReplace = false;
        if (txt == null) return "";
        var clean = string.Concat(Markup.Strip(txt).Where(static c => !char.IsSurrogate(c)));
        if (clean.Replace(" ", "").Length == 0) { hasReplace = true; return ""; }
        if (!needFilter) return clean;
        // Each pass masks one entry of a word.
        for (var more = true; more; hasReplace |= more)
        {
            more = false;
            clean = GetFilterString(clean, ref more);
        }
        return clean;
    }

    public string GetFilterString(string txt, ref bool hasReplace)
    {
        var words = txt.Split(' ');
        for (var i = 0; i < words.Length; i++) words[i] = CheckWord(words[i], ref hasReplace);
        return string.Join(' ', words).Trim();
    }

    public string CheckWord(string word, ref bool hasReplace)
    {
        var lower = word.ToLowerInvariant();
        foreach (var entry in checkText)
        {
            if (!lower.Contains(entry, StringComparison.Ordinal)) continue;
            hasReplace = true;
            return lower.Replace(entry, GetReplaceSymbol(entry));
        }
        return word;
    }

    public string GetReplaceSymbol(string s) => new('*', s.Length);
}
