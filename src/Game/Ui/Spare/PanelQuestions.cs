/*
 * Extends BasePanel with a fade and with questions about ships, quests and the shop. The answers
 * come from the static tables and the player's data, reached through Tables and Owner. Neither is
 * checked for null, so both must be loaded before these members are used.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;

namespace Tessarn.Game.Ui.Spare;

/// <summary>What screens could show and tell besides.</summary>
public static class PanelQuestions
{
    static ShipOutside Tables => ShipOutsideDB.shipOutside!;
    static Player Owner => GameCore.Instance.pd!;

    extension(BasePanel screen)
    {
        public void BtnBindScrollItemEvent(EventTrigger btn, Action? action, string effectName, string change) =>
            screen.BtnBindChangeEvent(btn, action, effectName, change);

        public static Color WARN_COLOR => new(1, 0, 80 / 255f);

        public void ShowAndHideSelf(bool isShow, SceneObject obj)
        {
            // Only showing can be skipped, when the object has a Panel already at full alpha;
            // hiding starts a fade regardless.
            if (isShow && obj.Get<Panel>() is { Alpha: >= 1 }) return;
            var fade = TweenAlpha.Begin(obj, 0.3f, isShow ? 1 : 0, isShow ? Easing.EaseIn : Easing.EaseOut);
            fade.OnFinished = fade.Remove;
        }

        public static string GetTypeName(string type) => Tables.shipsCategory[Tables.ConvertCategory(type)].name;
        public static int ShipUnlock(int s_index) => -1;
        // Holding exactly the number needed to reach the top is not over the limit.
        public static bool ShipPropOverLimit(int s_index, int p_index) =>
            BasePanel.ShipPropNum(s_index, p_index) > Rules.PartsToTop(s_index, BasePanel.ShipLv(s_index));
        // Gives the parts held, in colour, over the count of the step at the ship's present level.
        public static string DonateShipPropInfo(int s_index, int p_index) =>
            $"[FFA953FF]{BasePanel.Digits(BasePanel.ShipPropNum(s_index, p_index))}[-]/{BasePanel.Digits(Rules.Steps(s_index)[BasePanel.ShipLv(s_index)].count)}";

        /// <summary>How many of the player's quests this ship serves.</summary>
        public static int CheckIsQuest(int s_index) => Owner.daily.newQuest?.quests?.Count(quest =>
        {
            var task = Tables.taskInfo[quest.tid];
            // A shipQuality of -1 marks a task that goes by type; otherwise only the quality has
            // to match. A missing quest list counts as 0.
            return task.shipQuality == -1 ? BasePanel.ShipTypeName(s_index) == BasePanel.GetTypeName(task.shipType) : BasePanel.ShipQuality(s_index) == task.shipQuality;
        }) ?? 0;

        public static void DealNotEnough(Label label, int num) => label.Text = BasePanel.AutoAddComma(num);

        // Only gold is sold in named amounts.
        public static string GemOrGoldName(int index, Currency which, string key) => which == Currency.Gold ? Tables.shop.buyGold[index].name : "";
        // The index is used only for gold, where it must lie within buyGold; other currencies give
        // 0.
        public static int GemOrGoldNum(int index, Currency which, string key) => which == Currency.Gold ? Tables.shop.buyGold[index].gold : 0;
        public static int GemOrGoldOriginal(int index, Currency which, string key) =>
            which == Currency.Gold ? Tables.shop.buyGold[index].original : 0;
    }
}
