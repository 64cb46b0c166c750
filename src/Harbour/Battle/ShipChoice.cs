using Tessarn.Shared.Protocol.Records;
using Tessarn.Harbour.Battle.Robots;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// Both sides choose what they sail. It ends a moment after the last player has confirmed, or with the time; whoever has
/// chosen nothing by then sails the ship of the last battle. The robots follow: only then is it known how strong they must be.
/// </summary>
sealed class ShipChoice
{
    const int ChoiceMs = 30_000, LastLookMs = 1500;
    /// <summary>Within this time all robots have confirmed too.</summary>
    const int FollowMs = 1000;

    readonly IReadOnlyList<Seat> seats;
    readonly Dictionary<Seat, long> thinking = [];
    readonly Random random;
    readonly long end;
    long? agreedAt;

    public ShipChoice(IReadOnlyList<Seat> seats, Random random, long now)
    {
        (this.seats, this.random, end) = (seats, random, now + ChoiceMs);
        foreach (var seat in seats)
        {
            // In the first league the choice itself is the lesson.
            seat.HasChosen = seat.Captain is { } captain && (!captain.Choose || captain.Arena > 0);
            seat.HasConfirmed = seat.Captain is { Choose: false };
        }
    }

    public int FramesLeft(long now) => (int)Math.Max(0, end - now) / Battle.FrameMs;

    public bool IsOver(long now) => now >= end || now >= agreedAt + LastLookMs;

    /// <summary>A player wants another ship or deck. Once confirmed, only the deck can still change.</summary>
    /// <returns>Whether anything has come of it.</returns>
    public static bool Hear(Seat seat, PB_TN_PlayerShipSelect wish)
    {
        if (wish.ship_data is not { } wanted || seat.Fleet.Find(s => s.ShipId == wanted.ship_id) is not { } ship) return false;
        if (wanted.deck_idx >= Math.Max(1, seat.Captain!.Decks.Count) || seat.HasConfirmed && ship.ShipId != seat.Choice.ShipId) return false;
        seat.Choose(ship with { Deck = (int)wanted.deck_idx });
        (seat.HasChosen, seat.HasConfirmed) = (true, seat.HasConfirmed || wish.state == SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM);
        return true;
    }

    /// <summary>Lets the robots choose, once all players have.</summary>
    /// <returns>Those who have just confirmed.</returns>
    public List<Seat> Follow(long now)
    {
        if (agreedAt == null && seats.All(static s => s.Captain == null || s.HasConfirmed))
        {
            agreedAt = now;
            Roster.Arm(seats, random);
            foreach (var robot in seats.Where(static s => s.Captain == null)) thinking[robot] = now + random.Next(FollowMs);
        }
        var ready = thinking.Where(t => t.Value <= now).Select(static t => t.Key).ToList();
        foreach (var robot in ready)
        {
            thinking.Remove(robot);
            robot.HasChosen = robot.HasConfirmed = true;
        }
        return ready;
    }

    /// <summary>Settles what has been left open.</summary>
    public void Settle()
    {
        if (agreedAt == null) Roster.Arm(seats, random);
        foreach (var seat in seats) seat.HasChosen = seat.HasConfirmed = true;
    }
}
