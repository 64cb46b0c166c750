using Tessarn.Shared.Protocol;

namespace Tessarn.Shared.Sim;

/// <summary>
/// Where a ship's guns point, as a body angle. It travels as a whole number, so that every client sees the same aim.
/// </summary>
public sealed class PlayerViewObject
{
    public const int MAX_VIEW_CMD = MoveCommand.MAX_VIEW_CMD;

    /// <summary>Above -π, up to π.</summary>
    public float angle { get; private set; }

    public void ResetView(float ang)
    {
        var rest = ang - (int)(ang / MathF.Tau) * MathF.Tau;
        angle = rest > MathF.PI ? rest - MathF.Tau : rest <= -MathF.PI ? rest + MathF.Tau : rest;
    }

    /// <summary>A command counts clockwise, a body the other way.</summary>
    public void ApplyCmd(int cmd) => ResetView(cmd2ViewAng(-cmd));

    public static float cmd2ViewAng(int cmd) => (float)cmd / MAX_VIEW_CMD * MathF.PI;
    public static int viewAng2Cmd(float viewAng) => (int)(MAX_VIEW_CMD * viewAng / MathF.PI);
}
