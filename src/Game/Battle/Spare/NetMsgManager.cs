using Tessarn.Game.Battle.Session;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Spare;

/// <summary>Keeps what is to be sent until a battle takes it along. Screens tell <see cref="BatNet"/> at once.</summary>
public sealed class NetMsgManager : KVSingleton<NetMsgManager>
{
    public readonly Queue<(uint Player, bool Hear, bool Speak)> AgoraState = new();
    public readonly Queue<(uint Player, uint Liked)> LikePlayer = new();
    public readonly Queue<(uint Player, uint Ship, uint Deck, SHIP_SELECT_STATE State)> ChooseShip = new();

    /// <summary>What was meant for an earlier battle is void.</summary>
    public void Init()
    {
        AgoraState.Clear();
        LikePlayer.Clear();
        ChooseShip.Clear();
    }

    public void Update(BatNet batNet)
    {
        while (AgoraState.TryDequeue(out var voice)) batNet.SendAgoraState(voice.Player, voice.Hear, voice.Speak);
        while (LikePlayer.TryDequeue(out var like)) batNet.LikePlayer(like.Player, like.Liked);
        while (ChooseShip.TryDequeue(out var choice)) batNet.ChooseShip(choice.Player, choice.Ship, choice.Deck, choice.State);
    }
}
