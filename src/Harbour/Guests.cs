using System.Net;

namespace Tessarn.Harbour;

/// <summary>Who is at a door at a time. One machine that floods it must not close it to the others.</summary>
sealed class Guests(int mostOfOne)
{
    /// <summary>Of one machine, what is carried out or holds a thread while it waits for the lobby.</summary>
    const int MostTurns = 4;

    readonly Dictionary<IPAddress, Guest> present = [];

    sealed class Guest
    {
        public int Lines;
        public readonly SemaphoreSlim Turns = new(MostTurns);
    }

    /// <summary>Whether another line of this machine fits in.</summary>
    public bool Enter(IPAddress machine)
    {
        lock (present)
        {
            if (!present.TryGetValue(machine, out var guest)) present[machine] = guest = new();
            if (guest.Lines == mostOfOne) return false;
            guest.Lines++;
            return true;
        }
    }

    /// <summary>What a machine takes before it is served, and gives back. It must have a line.</summary>
    public SemaphoreSlim TurnsOf(IPAddress machine) { lock (present) return present[machine].Turns; }

    public void Leave(IPAddress machine)
    {
        lock (present) if (--present[machine].Lines == 0) present.Remove(machine);
    }
}
