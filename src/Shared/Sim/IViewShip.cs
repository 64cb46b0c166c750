namespace Tessarn.Shared.Sim;

public enum DiveAction { UP, DOWN, NONE }

/// <summary>A ship as the player sees it.</summary>
public interface IViewShip
{
    /// <summary>Sinking or gone.</summary>
    bool IsDead();
    /// <summary>What the player asked of a submarine, until a command carries it.</summary>
    DiveAction currentDiveAction { get; set; }
    float GetViewDepth();
    /// <summary>Says from where a torpedo of this ship must be launched.</summary>
    string GetTorpedoFarwardWarnTip();
    /// <summary>Whether an enemy lies where the own aircraft would drop their bombs: the fan on the water shows it.</summary>
    void AimTargetedUI(bool fire, bool near);
    void SetShipUI(bool shown);
    void SetDiveEffect(float speed);
    /// <summary>Moves the reload of all mounts on by a step.</summary>
    void UpdateCd();
    void Hide();
}
