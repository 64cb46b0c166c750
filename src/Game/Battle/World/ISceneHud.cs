namespace Tessarn.Game.Battle.World;

/// <summary>What the scene tells the flat interface, and asks of it.</summary>
public interface ISceneHud
{
    void ShowMsgHint(string msg, bool disableSE);
    /// <summary>Tells a captain under water that he is heard.</summary>
    void ShowDetectedHint(bool isShow);
    /// <param name="bearings">Degrees from the view's direction, the left side negative.</param>
    void ShowTorpedoes(List<float> bearings);
    void ShowPlanes(List<float> bearings);
    void EndWarnings();
}

/// <summary>The own ship's plate: it shows what each mount does.</summary>
public interface IOwnPlate
{
    /// <param name="aimFan">Lies on the sea around the ship.</param>
    void Init(List<CannonObject> orgcanno, Transform? aimFan);
    void Refresh(int chp, int mhp, int level, float expPercent, Camera cam, bool needShow, bool isTorpedoSkill);
}
