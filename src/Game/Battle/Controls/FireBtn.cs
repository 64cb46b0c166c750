using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Controls;

/// <summary>The button of one weapon. Its picture tells whether the weapon is ready.</summary>
public sealed class FireBtn : ButtonInterface
{
    const string NORMAL_SUFFIX = "_allow", DISABLE_SUFFIX = "_notFire", PRESS_SUFFIX = "_fire";

    public Sprite bg = null!;
    /// <summary>A ring that shows that a shot would hit now.</summary>
    public SceneObject fireGuide = null!;
    Action<string>? skillCallback, stopSkillCallback;
    public bool skillPressed { get; private set; }
    public string skill { get; private set; } = "";

    /// <summary>What the pictures of a weapon's button begin with.</summary>
    static string Prefix(string skill) => skill switch
    {
        ShipDB.SKILL_CANNON => "norGun",
        ShipDB.SKILL_SUB => "subGun",
        ShipDB.SKILL_TORPEDO => "toGun",
        ShipDB.SKILL_PLANE_FAR => "fftGun",
        ShipDB.SKILL_PLANE_NEAR => "nftGun",
        _ => skill,
    };

    static string Picture(DiveStatus status) => "dive_" + status.ToString().ToLowerInvariant();

    /// <summary>All that a button shows in its time.</summary>
    public static IEnumerable<string> PicturesOf(string skill) => skill == ShipDB.SKILL_DIVE
        ? Enum.GetValues<DiveStatus>().Where(static status => status != DiveStatus.NONE).Select(Picture)
        : new[] { NORMAL_SUFFIX, DISABLE_SUFFIX, PRESS_SUFFIX }.Select(suffix => Prefix(skill) + suffix);

    public void Init(string p_skill, Action<string>? pressed, Action<string>? released)
    {
        (skill, skillCallback, stopSkillCallback) = (p_skill, pressed, released);
        Rest();
    }

    void Show(string suffix) { if (skill != ShipDB.SKILL_DIVE) bg.SpriteName = Prefix(skill) + suffix; }

    void Rest()
    {
        if (skill == ShipDB.SKILL_DIVE) RefreshDiveSkillBtnStatus(DiveStatus.CAN_DOWN);
        else Show(NORMAL_SUFFIX);
    }

    public override void procTouchDown(SceneObject n)
    {
        if (skillCallback == null) return;
        skillPressed = true;
        skillCallback(skill);
        Show(PRESS_SUFFIX);
    }

    public override void procTouchUp(SceneObject n)
    {
        skillPressed = false;
        stopSkillCallback?.Invoke(skill);
        Show(DISABLE_SUFFIX);
    }

    public void RefreshSkillBtnStatus(bool skillCanPress) { if (!skillPressed) Show(skillCanPress ? NORMAL_SUFFIX : DISABLE_SUFFIX); }

    public void RefreshDiveSkillBtnStatus(DiveStatus status)
    {
        if (status != DiveStatus.NONE) bg.SpriteName = Picture(status);
    }

    public void Reset()
    {
        skillPressed = false;
        if (skill != "") Rest();
    }
}
