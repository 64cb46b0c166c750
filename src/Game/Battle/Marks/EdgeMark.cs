using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Marks;

/// <summary>A mark that runs along the edge of the screen while what it stands for is out of sight, with an arrow towards it.</summary>
public sealed class EdgeMark
{
    /// <summary>Pixels from the screen's edges, and units of the canvas from its lower one: there the own plate and the controls stand.</summary>
    const float Border = 50, Floor = 280;
    const float scrTime = 0.1f;

    readonly Sprite? foothMark;
    Vector3 lastScrPos, scrVel;
    bool firstpos = true;

    public FoothBaseIcon? Icon { get; }

    public EdgeMark(string template)
    {
        foothMark = UISys.CreateSprite(template);
        if (foothMark == null) return;
        foothMark.SpriteName = "WhiteCircle";
        foothMark.Object.Active = false;
        Icon = foothMark.Object.Get<FoothBaseIcon>();
        if (Icon != null) (Icon.foothDir.SpriteName, Icon.fill.SpriteName) = ("NormalBaseHint", "FriendBasePB");
    }

    public void SetColor(Color color)
    {
        if (foothMark != null) foothMark.Color = color;
        if (Icon != null) Icon.foothDir.Color = color;
    }

    /// <summary>It stands for a ship, and not for a point.</summary>
    public void SetSign(string shipType)
    {
        if (Icon is { foothIcon: var icon }) (icon.Atlas, icon.SpriteName, icon.Size) = ("Common", shipType, new(48, 24));
    }

    public void Hide()
    {
        firstpos = true;
        if (foothMark.IsAlive()) foothMark.Object.Active = false;
    }

    /// <param name="place">In the world.</param>
    public void Show(Vector3 place, Camera cam)
    {
        if (!foothMark.IsAlive()) return;
        var (width, height) = ((float)Stage.Current.Display.Width, (float)Stage.Current.Display.Height);
        var at = cam.WorldToScreen(place + new Vector3(0, GameConfig.baseControlPointHeight, 0));
        at.Y += 0.05f * height;
        var isSeen = at.Z >= 0 && at.X >= Border && at.X <= width - Border && at.Y >= Border && at.Y <= height - Border;
        if (isSeen)
        {
            Hide();
            return;
        }
        foothMark.Object.Active = true;
        var middle = new Vector2(width, height) / 2;
        var way = new Vector2(at.X, at.Y) - middle;
        way = way.Length() > 1e-5f ? Vector2.Normalize(way) : Vector2.Zero;
        if (at.Z < 0) way = -way;
        var narrow = GameConfig.baseAsp > height / width ? (height / width / GameConfig.baseAsp + 1) * 0.5f : 1;
        var floor = way.Y > 0 ? Border : Floor * Stage.Current.Display.PixelsPerUnit;
        var goal = new Vector3(middle + way * new Vector2(narrow * width / 2 - Border, height / 2 - floor), 0);
        lastScrPos = firstpos ? goal : MathSP.SmoothDamp(lastScrPos, goal, ref scrVel, scrTime, Stage.Current.Clock.Delta);
        firstpos = false;
        UISys.SetScrPos(foothMark.Transform, lastScrPos);
        if (Icon == null) return;
        Icon.foothHint.Object.Active = false;
        Icon.foothArrow.Object.Active = true;
        var from = new Vector2(lastScrPos.X, lastScrPos.Y) - middle;
        Icon.foothArrow.LocalEulerAngles = new(0, 0, -MathSP.RadianToDegree(MathF.Atan2(from.X, from.Y)));
    }
}
