using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Flow;

/// <summary>Asks for name and identity number before the first game. The login waits for it.</summary>
public sealed class CertificationUIScript : Component
{
    public TextInput nameInput = null!, idInput = null!;
    public EventTrigger btnConfirm = null!;
    /// <summary>An answer is on its way.</summary>
    public bool waitResponse;

    protected override void Start() => btnConfirm.onClick.Add(Certificate);

    public void Certificate()
    {
        if (waitResponse) return;
        nameInput.IsSelected = idInput.IsSelected = false;
        if (string.IsNullOrWhiteSpace(idInput.Value)) Outlog.Debug(" id default...");
        else if (string.IsNullOrWhiteSpace(nameInput.Value)) Outlog.Debug("name default...");
        else
        {
            Outlog.Debug("certificate...");
            Wait(true);
            AntiAddiction.Instance.RealNameCertification(nameInput.Value, idInput.Value, ResetBtn);
        }
    }

    public void ResetBtn() { if (this.IsAlive()) Wait(false); }

    void Wait(bool waits)
    {
        waitResponse = waits;
        btnConfirm.Object.Get<Sprite>()!.Grey = waits;
    }
}
