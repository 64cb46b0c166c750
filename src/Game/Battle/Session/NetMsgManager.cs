using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.Session;

/// <summary>What screens outside the battle want sent: the session takes it along once a frame.</summary>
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
        while (LikePlayer.TryDequeue(out var like))
        {
            batNet.Send(new PB_TN_PlayerLike { player_id = like.Player, dst_player_id = like.Liked, like = true });
        }
        while (ChooseShip.TryDequeue(out var choice))
        {
            var ship = new PB_TN_SC_ShipData { ship_id = choice.Ship, deck_idx = choice.Deck };
            batNet.Send(new PB_TN_PlayerShipSelect { player_id = choice.Player, state = choice.State, ship_data = ship });
        }
    }
}
