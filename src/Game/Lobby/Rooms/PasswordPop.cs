using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Rooms;

/// <summary>Four digits, for a new room or for one that asks for them.</summary>
public sealed class PasswordPop : BasePop
{
    const int NO_INPUT = -1;

    public EventTrigger btnDisable = null!, btnClose = null!, btnDelete = null!, btnCreate = null!, btnJoin = null!;
    public Label labelTitle = null!;
    public Transform gridInput = null!, gridNum = null!;
    public List<int> listNum = [NO_INPUT, NO_INPUT, NO_INPUT, NO_INPUT];
    /// <summary>The next cell to fill.</summary>
    public int nowIndex;
    Action<string>? confirmed;

    /// <summary>For a new room.</summary>
    public void Show(MasterControl mc, Action<string> cb) => Show(btnCreate, cb);

    public void Show(MasterControl mc, string roomId, Action<string, string> cb) => Show(btnJoin, password => cb(roomId, password));

    void Show(EventTrigger confirm, Action<string> cb)
    {
        confirmed = cb;
        labelTitle.SetText("ROOM_PASSWORD");
        btnCreate.Object.Active = confirm == btnCreate;
        btnJoin.Object.Active = confirm == btnJoin;
        for (var i = 0; i < gridNum.ChildCount; i++)
        {
            var (key, digit) = (gridNum.GetChild(i), i < 9 ? i + 1 : 0);
            key.Child<Label>("LabelNum").Text = Digits(digit);
            BtnBindChangeEvent(EventTrigger.Get(key.Object), () => Type(digit));
        }
        BtnBindChangeEvent(btnDelete, Delete);
        BtnBindChangeEvent(confirm, Confirm);
        BindWaysOut(btnClose, btnDisable);
        ShowCells();
    }

    void Type(int digit)
    {
        if (nowIndex >= listNum.Count) return;
        listNum[nowIndex++] = digit;
        ShowCells();
    }

    void Delete()
    {
        nowIndex = Math.Max(nowIndex - 1, 0);
        listNum[nowIndex] = NO_INPUT;
        ShowCells();
    }

    void ShowCells()
    {
        for (var i = 0; i < listNum.Count; i++)
            gridInput.GetChild(i).Child<Label>("LabelInput").Text = listNum[i] == NO_INPUT ? "" : Digits(listNum[i]);
    }

    void Confirm()
    {
        if (listNum.Contains(NO_INPUT))
        {
            ShowLabelWarn("ROOM_PASSWORD_TIPS");
            return;
        }
        confirmed?.Invoke(string.Concat(listNum));
        Object.Destroy();
    }
}
