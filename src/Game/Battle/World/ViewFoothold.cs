using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>A point that is fought for: a ring on the sea in its owner's colour, and a mark at the screen's edge.</summary>
public sealed class ViewFoothold
{
    public static readonly Color normalCol = Color.White, emyCol = SideColors.Enemy, emyFootholdCol = new(1, 0, 0), friendCol = SideColors.Own;

    public readonly uint id;
    readonly TEAM_TYPE self;
    readonly SceneObject? baseTF;
    readonly FoothView? fvv;
    readonly EdgeMark mark = new("FriendBase");
    readonly FootholdObj? baseFooth;
    readonly AssaultPointObj? assaultPointObj;

    ViewFoothold(uint id, TEAM_TYPE team, Vector2 place, float radius)
    {
        (this.id, self) = (id, team);
        baseTF = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "footholdSelf", null);
        if (baseTF == null) return;
        var scale = GameConfig.baseFoothRadius > 0 ? radius / GameConfig.baseFoothRadius : 1;
        (baseTF.Transform.LocalScale, baseTF.Transform.Position) = (new(scale, 1, scale), new(place.X, PrefabManager.SeaHeight, place.Y));
        fvv = baseTF.Get<FoothView>();
    }

    public ViewFoothold(FootholdObj fo, TEAM_TYPE team) : this(fo.id, team, new(fo.x, fo.y), fo.radian)
    {
        baseFooth = fo;
        ShowOwner();
    }

    public ViewFoothold(AssaultPointObj point, TEAM_TYPE team) : this(point.id, team, new(point.pointPosX, point.pointPosY), point.radian)
    {
        assaultPointObj = point;
        // Team 1 attacks what belongs to the others.
        var color = team == TEAM_TYPE.TEAM_1 ? emyFootholdCol : friendCol;
        fvv?.SetColor(color);
        mark.SetColor(color);
        if (mark.Icon is { } icon) icon.foothIcon.SpriteName = team == TEAM_TYPE.TEAM_1 ? "sword_logo" : "shield_logo";
    }

    public bool isEmptyTF() => !baseTF.IsAlive();

    public void Hide()
    {
        if (baseTF.IsAlive()) baseTF.Active = false;
        mark.Hide();
    }

    Color ColorOf(TEAM_TYPE? team) => team == null ? normalCol : team == self ? friendCol : emyCol;

    /// <summary>The mark shows who holds the point, the meter who is taking it.</summary>
    void ShowOwner()
    {
        var taker = baseFooth!.CapturingTeam;
        var owner = baseFooth.ScoringTeam ?? taker;
        var color = ColorOf(owner);
        mark.SetColor(color);
        fvv?.SetColor(owner == null || owner == self ? color : emyFootholdCol);
        if (mark.Icon is not { } icon) return;
        icon.fill.Color = ColorOf(taker);
        icon.foothHint.Color = color;
        icon.foothHint.SetText(owner == self ? "DEFEND" : "ATTACK");
    }

    public void Update(int per, bool showMark, Camera cam)
    {
        var isLocked = baseFooth!.lockFrame > 0;
        ShowOwner();
        if (mark.Icon is { } icon)
        {
            icon.foothIcon.SpriteName = isLocked ? "CapLock" : "CapFlag";
            icon.fill.FillAmount = Math.Clamp(MathSP.Share(MathF.Abs(per), GameConfig.MAX_FOOTHOLD), 0, 1);
        }
        ShowMark(showMark && !isLocked, cam);
    }

    public void Update(bool showMark, Camera cam)
    {
        var point = assaultPointObj!;
        if (point.pointHasChange && baseTF.IsAlive())
        {
            point.pointHasChange = false;
            baseTF.Transform.Position = new(point.pointPosX, PrefabManager.SeaHeight, point.pointPosY);
        }
        if (mark.Icon is { } icon) icon.fill.FillAmount = point.GetCurPointPercent();
        ShowMark(showMark && point.lockFrames <= 0, cam);
    }

    void ShowMark(bool shown, Camera cam)
    {
        if (shown && baseTF.IsAlive()) mark.Show(baseTF.Transform.Position, cam);
        else mark.Hide();
    }
}
