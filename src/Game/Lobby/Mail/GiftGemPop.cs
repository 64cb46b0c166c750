using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Mail;

/// <summary>Chooses how many diamonds go with a letter, in steps of a thousand.</summary>
public sealed class GiftGemPop : BasePop
{
    const int GEM_LIMIT = Rules.LargestGift, Places = 100;

    public EventTrigger btnDisable = null!, btnClose = null!, btnUp = null!, btnDown = null!, btnConfirm = null!;
    public Label labelTitle = null!, labelName = null!, labelNum = null!, labelDesc = null!;
    public Slider slider = null!;
    public int currentGem;
    Action<int>? callback;

    static float Rate => ShipOutsideDB.shipOutside!.mailFeeRate;

    public void Show(Action<int> cb, int sendGem)
    {
        callback = cb;
        labelTitle.SetText("MAIL_GIFT");
        labelName.SetText("MAIL_DIAMONDS");
        labelDesc.SetText("MAIL_POSTAGE", (Rate * 100).ToString("0.##", CultureInfo.InvariantCulture) + "%");
        slider.Value = sendGem / (float)GEM_LIMIT;
        slider.onChange.Add(ShowAmount);
        BtnBindChangeEvent(btnUp, () => Move(1));
        BtnBindChangeEvent(btnDown, () => Move(-1));
        BtnBindChangeEvent(btnConfirm, Confirm);
        BindWaysOut(btnClose, btnDisable);
        ShowAmount();
    }

    int Place => (int)MathF.Round(slider.Value * Places);

    void Move(int places) => slider.Value = (Place + places) / (float)Places;

    void ShowAmount()
    {
        currentGem = Place * (GEM_LIMIT / Places);
        labelNum.Text = $"[00ccff]{AutoAddComma(currentGem)}[-] / {AutoAddComma(GEM_LIMIT)}";
        BtnEnable(btnUp, Place < Places);
        BtnEnable(btnDown, Place > 0);
    }

    void Confirm()
    {
        // The letter's own fee is due without a gift too: it counts where the letter is sent.
        if (Owner.gem < currentGem + (int)(Rate * currentGem))
        {
            ClanWindowMag.inst?.ShowHint("Not enough Diamonds");
            return;
        }
        callback?.Invoke(currentGem);
        Object.Destroy();
    }
}
