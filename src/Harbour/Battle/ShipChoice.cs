using Tessarn.Shared.Protocol.Records;
using Tessarn.Harbour.Battle.Robots;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// Both sides choose what they sail. It ends a moment after the last player has confirmed, or with the time; whoever has
/// chosen nothing by then sails the ship of the last battle.
/// </summary>
sealed class ShipChoice
{
    const int ChoiceMs = 30_000, LastLookMs = 1500;
    /// <summary>A robot thinks for so long, then once more before it confirms. Once all players have, it hurries.</summary>
    const int LeastThoughtMs = 1500, MostThoughtMs = 5000, HurryMs = 1000;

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
            if (seat.Captain == null && Opposite(seat).Captain == null) thinking[seat] = Thought(now);
        }
    }

    /// <summary>Sides alternate.</summary>
    Seat Opposite(Seat seat) => seats[(int)(seat.Id - 1) ^ 1];

    long Thought(long now) => now + random.Next(LeastThoughtMs, MostThoughtMs);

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

    /// <summary>Lets the robots choose. They keep no player waiting.</summary>
    /// <returns>Those who have done something that their team sees.</returns>
    public List<Seat> Decide(long now)
    {
        if (agreedAt == null && seats.All(static s => s.Captain == null || s.HasConfirmed))
        {
            agreedAt = now;
            foreach (var robot in thinking.Keys.ToList()) thinking[robot] = now + random.Next(HurryMs);
        }
        var due = thinking.Where(t => t.Value <= now).Select(static t => t.Key).ToList();
        foreach (var robot in due)
        {
            thinking.Remove(robot);
            robot.HasConfirmed = robot.HasChosen || agreedAt != null;
            robot.HasChosen = true;
            if (!robot.HasConfirmed) thinking[robot] = Thought(now);
        }
        return due;
    }

    /// <summary>Settles what has been left open. A robot opposite a player sails the same kind of ship.</summary>
    public void Settle()
    {
        foreach (var seat in seats)
        {
            if (seat.Captain == null && Opposite(seat) is { Captain: not null, Choice: var rival }) seat.Choose(Roster.Own(rival.ShipId, rival.Level));
            seat.HasChosen = seat.HasConfirmed = true;
        }
    }
}
