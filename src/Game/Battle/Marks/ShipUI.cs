using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Marks;

/// <summary>The plate that floats over a ship.</summary>
public class ShipUI : InWorld3D
{
    const float MaxNameWidth = 250, LevelGap = 6;
    static readonly NumberTexts levelNames = new(5, "ship_level_{0}");

    public static readonly Color enemyLife0 = SideColors.Enemy, enemyLife1 = SideColors.Enemy;
    public static readonly Color friendLife0 = Color.FromRgb(0x63e3eb), friendLife1 = SideColors.Own;
    public static readonly Color enemyDropColor = Color.FromRgb(0x28000c, 0.5f), friendDropColor = Color.FromRgb(0x001923, 0.5f);
    public static readonly Color enemyBackLifeColor = Color.FromRgb(0x550000), friendBackLifeColor = Color.FromRgb(0x001212);

    public Label? nameLabel, shipName;
    public LifeBar lifeBar = null!;
    public Sprite? typeLogo, battleLevel, levelIcon, deadIcon, backDropPic, pointer;
    public Widget? infoWidget;
    /// <summary>Names and signs, all but the bar.</summary>
    public SceneObject? details;
    public BaseObject? shipObj;

    /// <summary>The mark of a captain's rank, which begins at 1.</summary>
    public static string LevelImage(int level) => levelNames[Math.Max(level, 1) - 1];

    /// <summary>The first battles are spared the captains' ranks.</summary>
    protected static bool KnowsLevels => GameCore.Instance.pd is { KnowsTheMap: true };

    public void SetShipObj(BaseObject obj) => shipObj = obj;

    public override bool IsBrief
    {
        get => details?.Active == false;
        set { if (details != null) details.Active = !value; }
    }

    public void SetUIFront(bool front)
    {
        isFront = front;
        if (backDropPic != null) backDropPic.Object.Active = front;
        if (pointer != null) pointer.Object.Active = front;
    }

    /// <summary>From afar a hull is a few grey pixels: the target's is marked in the colour of its side.</summary>
    public override void PointAt(Vector2 home)
    {
        const float belowPlate = -40;
        if (pointer != null) pointer.Transform.LocalPosition = new(home.X, home.Y + belowPlate, 0);
    }

    public void SetLogoType(string ty, string sName, bool isFriend)
    {
        shipName?.SetText(sName);
        if (typeLogo != null) (typeLogo.SpriteName, typeLogo.Color) = (ty, SideColors.Of(isFriend));
        if (pointer != null) pointer.Color = SideColors.Of(isFriend);
        if (backDropPic != null) backDropPic.Color = isFriend ? friendDropColor : enemyDropColor;
    }

    public void SetLevelIcon(int index, int currentLevel)
    {
        var isKnown = ShipOutsideDB.shipOutside is { } table && index < table.shipsBase.Count;
        if (levelIcon != null && isKnown) levelIcon.SpriteName = BasePanel.ShipLvImage(index, currentLevel);
    }

    public void Reset(int most, int current)
    {
        lifeBar.ResetLifeBar(most, current);
        ShowWhetherGone();
    }

    public virtual void SetActive(bool b)
    {
        isShow = b;
        ApplyVisible();
    }

    public void UpdateShipLevel(int level) { if (battleLevel != null) battleLevel.SpriteName = LevelImage(level); }
    public virtual void TargetedUI(bool targeted) { }
    public virtual void AimTargetUI(bool fire, bool near) { }

    public void Refresh(int chp, int mhp, int level, bool needShow)
    {
        lifeBar.UpdateLife(chp, mhp, needShow);
        UpdateShipLevel(level);
    }

    /// <param name="isSelf">A ship of the own side.</param>
    /// <param name="isPlayer">The own ship.</param>
    public void SetName(string n, bool isSelf, bool isPlayer)
    {
        if (nameLabel == null) return;
        nameLabel.Fit = LabelFit.Grow;
        nameLabel.Text = n;
        if (nameLabel.Width > MaxNameWidth) (nameLabel.Fit, nameLabel.Width) = (LabelFit.Shrink, MaxNameWidth);
        if (!isPlayer && battleLevel != null) PutBefore(nameLabel, battleLevel);
        if (isSelf && isPlayer)
        {
            nameLabel.Color = Color.White;
            return;
        }
        var color = SideColors.Of(isSelf);
        if (isSelf) lifeBar.SetColor(friendLife0, friendLife1, friendBackLifeColor);
        else lifeBar.SetColor(enemyLife0, enemyLife1, enemyBackLifeColor);
        nameLabel.Color = color;
        if (deadIcon != null) deadIcon.Color = color with { A = deadIcon.Alpha };
    }

    /// <summary>The captain's level stands before his name, and both together in the middle.</summary>
    static void PutBefore(Label name, Sprite level)
    {
        level.Object.Active = KnowsLevels;
        var aside = KnowsLevels ? MathF.Round(level.Width * 0.5f, MidpointRounding.ToEven) : 0;
        var ahead = (name.Width + level.Width) / 2 + LevelGap;
        name.Transform.LocalPosition = name.Transform.LocalPosition with { X = aside };
        level.Transform.LocalPosition = level.Transform.LocalPosition with { X = aside - ahead };
    }

    public void UpdateBlood(int chp, int mhp, bool needShow) => lifeBar.UpdateLife(chp, mhp, needShow);

    protected override void FixedStep() => ShowWhetherGone();

    /// <summary>Once the last point has run out of the bar, a mark takes the plate's place.</summary>
    void ShowWhetherGone()
    {
        var isGone = shipObj?.IsUIDead() != false && lifeBar.isEmptyLife;
        if (infoWidget != null) infoWidget.Object.Active = !isGone;
        if (deadIcon != null) deadIcon.Alpha = isGone ? 1 : 0;
    }
}
