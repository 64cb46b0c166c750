using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Ui;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>A point that is fought for: a ring on the sea in its owner's colour, and a mark at the screen's edge.</summary>
public abstract class ViewFoothold
{
    public static readonly Color normalCol = Color.White, emyCol = SideColors.Enemy, emyFootholdCol = new(1, 0, 0), friendCol = SideColors.Own;

    protected readonly TEAM_TYPE self;
    protected readonly SceneObject? baseTF;
    protected readonly FoothView? fvv;
    protected readonly EdgeMark mark = new("FriendBase");
    float radius;

    protected ViewFoothold(TEAM_TYPE team, Vector2 place, float radius)
    {
        self = team;
        baseTF = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "footholdSelf", null);
        fvv = baseTF?.Get<FoothView>();
        MoveTo(place, radius);
    }

    protected void MoveTo(Vector2 place, float radius)
    {
        this.radius = radius;
        if (!baseTF.IsAlive()) return;
        var scale = GameConfig.baseFoothRadius > 0 ? radius / GameConfig.baseFoothRadius : 1;
        baseTF.Transform.LocalScale = new(scale, 1, scale);
        baseTF.Transform.Position = new(place.X, PrefabManager.SeaHeight, place.Y);
    }

    public bool isEmptyTF() => !baseTF.IsAlive();

    /// <summary>For some time nobody can take the point, and no mark leads there.</summary>
    protected abstract bool IsLocked { get; }

    /// <summary>Ring and mark show how the point stands.</summary>
    protected abstract void Refresh();

    public void Update(bool mayShowMark, Vector2 ownShip, Camera cam)
    {
        Refresh();
        if (mayShowMark && !IsLocked && baseTF.IsAlive() && IsOutside(ownShip)) mark.Show(baseTF.Transform.Position, cam);
        else mark.Hide();
    }

    bool IsOutside(Vector2 ship)
    {
        var middle = baseTF!.Transform.Position;
        return Vector2.Distance(new(middle.X, middle.Z), ship) > radius;
    }

    public void Hide()
    {
        if (baseTF.IsAlive()) baseTF.Active = false;
        mark.Hide();
    }
}

/// <summary>A point that belongs to whoever holds it.</summary>
public sealed class ViewCapturePoint : ViewFoothold
{
    public readonly FootholdObj point;

    public ViewCapturePoint(FootholdObj point, TEAM_TYPE team) : base(team, new(point.x, point.y), point.radian)
    {
        this.point = point;
        Refresh();
    }

    protected override bool IsLocked => point.lockFrame > 0;

    /// <summary>The mark shows who holds the point, the meter who is taking it.</summary>
    protected override void Refresh()
    {
        var taker = point.CapturingTeam;
        var owner = point.ScoringTeam ?? taker;
        var color = ColorOf(owner);
        mark.SetColor(color);
        fvv?.SetColor(owner == null || owner == self ? color : emyFootholdCol);
        if (mark.Icon is not { } icon) return;
        icon.foothIcon.SpriteName = IsLocked ? "CapLock" : "CapFlag";
        icon.fill.Color = ColorOf(taker);
        icon.fill.FillAmount = point.GetMeterPer();
        icon.foothHint.Color = color;
        icon.foothHint.SetText(owner == self ? "DEFEND" : "ATTACK");
    }

    Color ColorOf(TEAM_TYPE? team) => team == null ? normalCol : team == self ? friendCol : emyCol;
}

/// <summary>The point that team 1 attacks now. When it falls, the ring moves on to the next.</summary>
public sealed class ViewAssaultPoint : ViewFoothold
{
    readonly AssaultPointObj point;

    public ViewAssaultPoint(AssaultPointObj point, TEAM_TYPE team) : base(team, new(point.pointPosX, point.pointPosY), point.radian)
    {
        this.point = point;
        var isAttacker = team == TEAM_TYPE.TEAM_1;
        var color = isAttacker ? emyFootholdCol : friendCol;
        fvv?.SetColor(color);
        mark.SetColor(color);
        if (mark.Icon is { } icon) icon.foothIcon.SpriteName = isAttacker ? "sword_logo" : "shield_logo";
    }

    protected override bool IsLocked => point.lockFrames > 0;

    protected override void Refresh()
    {
        MoveTo(new(point.pointPosX, point.pointPosY), point.radian);
        if (mark.Icon is { } icon) icon.fill.FillAmount = point.GetCurPointPercent();
    }
}
