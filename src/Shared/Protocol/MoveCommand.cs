using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Protocol;

/// <summary>
/// The steering of one ship for one frame in 32 bits, which is all that the server passes on each frame.
/// From the lowest bit: pid 4, section 4, mode 1, gear 3, then turn 4 and view 11, or heading 9 and view 11.
/// </summary>
public static class MoveCommand
{
    public const int MAX_RHO_CMD = 5;
    public const int MAX_VIEW_CMD = 1000;

    /// <summary>Each value is cut to its own bits: one that is out of range must not change another.</summary>
    public static uint Pack(PB_TN_UserCmd cmd)
    {
        var who = Bits((int)cmd.pid, 4, 0) | Bits((int)cmd.section, 4, 4) | Bits((int)cmd.mode, 1, 8);
        return who | (cmd.mode == USERCMD_MODE.USERCMD_MODE_1
            ? Bits(cmd.forward, 3, 9) | Bits(cmd.turn + MAX_RHO_CMD, 4, 12) | Bits(cmd.view_cmd + MAX_VIEW_CMD, 11, 16)
            : Bits(cmd.rho, 3, 9) | Bits(cmd.theta, 9, 12) | Bits(cmd.view_cmd + MAX_VIEW_CMD, 11, 21));

        static uint Bits(int value, int count, int at) => ((uint)value & (1u << count) - 1) << at;
    }

    public static PB_TN_UserCmd Unpack(uint bits, uint frame)
    {
        var cmd = new PB_TN_UserCmd { frame = frame, pid = bits & 0xF, section = bits >> 4 & 0xF, mode = (USERCMD_MODE)(bits >> 8 & 1) };
        var gear = (int)(bits >> 9 & 7);
        if (cmd.mode == USERCMD_MODE.USERCMD_MODE_1)
        {
            cmd.forward = gear;
            cmd.turn = (int)(bits >> 12 & 0xF) - MAX_RHO_CMD;
            cmd.view_cmd = (int)(bits >> 16 & 0x7FF) - MAX_VIEW_CMD;
        }
        else
        {
            cmd.rho = gear;
            cmd.theta = (int)(bits >> 12 & 0x1FF);
            cmd.view_cmd = (int)(bits >> 21) - MAX_VIEW_CMD;
        }
        return cmd;
    }
}
