/*
 * Asks for a new deck name and sends it to the server. Focus, CheckInput and Confirm share the
 * input field and lastInput: focusing clears the field, leaving it restores or filters the text,
 * and confirming sends what remains. Renamed stores the accepted name, saves the decks, and then
 * calls the opener back and closes.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Gives a crew deck another name.</summary>
public sealed class CrewRenamePop : BasePop
{
    public Label labelTitle = null!, labelWarn = null!, labelHint = null!;
    public TextInput labelInput = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!;
    public Action? callback;
    /// <summary>Comes back when the field is left empty.</summary>
    public string lastInput = "";
    int deckIndex;

    public void Show(MasterControl mc, string deckName, int deck, Action renamed)
    {
        SetMasterControl(mc, OverTab);
        (lastInput, deckIndex, callback) = (deckName, deck, renamed);
        labelTitle.SetText("Change Name");
        labelWarn.Text = "";
        labelHint.Text = deckName;
        labelInput.Limit = Rules.NameLength;
        labelInput.onFocus.Add((_, isOn) => Focus(isOn));
        labelInput.onChange.Add(CheckInput);
        labelInput.onSubmit.Add(Confirm);
        BtnBindChangeEvent(btnConfirm, Confirm);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    /// <summary>A press begins a new name; who leaves without one keeps the old.</summary>
    void Focus(bool isOn)
    {
        if (isOn)
        {
            // With "Alpha" in the field, a press stores "Alpha" and clears it; leaving without
            // typing puts "Alpha" back. An empty field keeps the earlier lastInput, at first the
            // deck's name.
            if (labelInput.Value.Length > 0) lastInput = labelInput.Value;
            labelInput.Value = "";
        }
        else labelInput.Value = labelInput.Value.Length == 0 ? lastInput : TextTool.Instance.Filter(labelInput.Value, out _);
    }

    void CheckInput()
    {
        // An empty field is no error, as it is the normal state just after a press; text made of
        // spaces alone is.
        var isBlank = labelInput.Value.Length > 0 && string.IsNullOrWhiteSpace(labelInput.Value);
        labelWarn.SetText(isBlank ? "Name contains illegal characters." : "");
        ShowButton(btnConfirm, isBlank ? "key_d" : "key_amber_n");
    }

    void Confirm()
    {
        // The field is left before its value is read, because Focus(false) is what restores the
        // old name or filters the new one.
        labelInput.IsSelected = false;
        var name = labelInput.Value.Trim();
        // A name that is empty after trimming closes the pop-up without a request.
        if (name.Length == 0) Object.Destroy();
        else RerodeviIO.RenameDeckMsg(Renamed, Owner.id, deckIndex, name);
    }

    void Renamed(CrewRenameRes reply)
    {
        if (!reply.success) return;
        // The name must be stored before the decks are saved, or the save would hold the old one.
        Owner.UpdateCrewDeckName(reply);
        // Decks that were changed here go to the server later, with their names.
        TessarnFileMgr.Instance.SaveCrewDecks(Owner.crew.decks);
        if (!this.IsAlive()) return;
        callback?.Invoke();
        Object.Destroy();
    }
}
