#pragma warning disable CS8981 // The boxes of the earlier chat are called like this.
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>
/// Stands where a line is in view, and takes one after the other.
/// What is drawn there is a box of the present chat, made anew for each.
/// </summary>
public class msgbase : ButtonInterface
{
    /// <summary>Null while this waits for its next line.</summary>
    public N_BaseBox? Face
    {
        get => field.OrNull();
        set
        {
            field.OrNull()?.Object.Destroy();
            field = value;
        }
    }
    public BaseMsgType type;
    public string? id;
    public int idx;
    public long timestamp;
    public bool isactive;
    public msgbaseop? originParent;

    /// <summary>From the middle of its row to the place from which the box hangs.</summary>
    public Vector3 Hang => Face is { } face ? new(0, face.GetBoxHeight() / 2 - face.box.Transform.LocalPosition.Y - face.box.Max.Y, 0) : default;

    public virtual void SetBox(BaseMsg msg)
    {
        (isactive, type, id, idx, timestamp) = (true, msg.Kind, msg.id, msg.idx, msg.ts);
        Face!.Init(msg, null);
    }

    public virtual void UpdateBox(updateMsg umsg) { }

    protected override void FixedStep() { if (originParent?.baseBox != this) Face = null; }

    public void SetParent(msgbaseop op) => originParent = op;
}

public sealed class ChatBox : msgbase
{
    /// <summary>Ranks don't show here.</summary>
    public override void SetBox(BaseMsg msg)
    {
        base.SetBox(msg);
        ((N_ChatBox)Face!).identityLabel.Text = "";
    }
}

public sealed class SysBox : msgbase;
public sealed class AskBox : msgbase;
public sealed class AskConfirmBox : msgbase;
public sealed class battleresbox : msgbase;

public sealed class RequestBox : msgbase
{
    public override void UpdateBox(updateMsg umsg)
    {
        if (umsg is not RequestUpdateMsg news || Face?.GetRawData() is not RequestMsg asked) return;
        asked.receive.count = news.count;
        if (news.donate >= 0) asked.receive.donate = news.donate;
    }
}

public sealed class TeamBattleBox : msgbase
{
    public override void UpdateBox(updateMsg umsg)
    {
        if (umsg is TeamBattleUpdateMsg news && Face?.GetRawData() is TeamBattleMsg { isBattle: false } team)
            (team.teamData, team.needUpdate) = (news.msgDic, true);
    }
}

/// <summary>How things stand with a line at a certain time.</summary>
public class updateMsg
{
    public long ts;
}

public sealed class RequestUpdateMsg : updateMsg
{
    /// <summary>Parts that are still missing, and those that the player gave; less than 0: as before.</summary>
    public int count, donate = -1;
}

public sealed class TeamBattleUpdateMsg : updateMsg
{
    public Dictionary<string, TeamPlayerMsg>? msgDic;
}

/// <summary>A line's row. The newest update waits in it for the box.</summary>
public sealed class msgbaseop(BaseMsg msg, Vector3 position, int height) : CommonNYScrollBase<msgbase, BaseMsg>(msg, position, height)
{
    public updateMsg? uMsg;
    public bool uMsgupdated;

    public BaseMsgType type => baseMsg.Kind;
    public string? id => baseMsg.id;

    public override void SetPos(Vector3 position)
    {
        base.SetPos(position);
        if (baseBox.IsAlive()) baseBox.Transform.LocalPosition += baseBox.Hang;
    }

    public void UpdateMsg(updateMsg msg)
    {
        if (UpdateMsgConfirm(msg)) ResetMsgUpdate();
        UpdateMsg();
    }

    public void UpdateMsg()
    {
        if (uMsgupdated || uMsg == null || !baseBox.IsAlive()) return;
        baseBox.UpdateBox(uMsg);
        uMsgupdated = true;
    }

    /// <summary>False for news that is older than what is known.</summary>
    public bool UpdateMsgConfirm(updateMsg msg)
    {
        if (uMsg != null && msg.ts < uMsg.ts) return false;
        uMsg = msg;
        return true;
    }

    public void ResetMsgUpdate() => uMsgupdated = false;
}
