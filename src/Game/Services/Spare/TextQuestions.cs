using Tessarn.Shared.Base.Spare;

namespace Tessarn.Game.Services.Spare;

/// <summary>What the text service could do besides.</summary>
public static class TextQuestions
{
    extension(TextTool texts)
    {
        /// <summary>All speak English, and the player's language is still the chosen one.</summary>
        public void ResetLanguage()
        {
            var language = texts.currentLanguage;
            texts.ChangeLanguage("en", false);
            texts.currentLanguage = language;
        }

        public bool CheckStringIsArabic(string str) => str.Any(static letter => letter is >= '\u0600' and <= '\u06FF');
    }

    extension(ResourceLoader)
    {
        public static string? loadFlagTexture(string region) =>
            ResourceLoader.loadTexture(ResourceLoader.FLAGTEX_PATH + GameConfig.FlagUIFilter("Flag", region));
    }
}
