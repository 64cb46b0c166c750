using System.Net;

namespace Tessarn.Harbour;

/// <summary>Who is at a door at a time. One machine that floods it must not close it to the others.</summary>
sealed class Guests(int mostOfOne)
{
    readonly Dictionary<IPAddress, int> present = [];

    /// <summary>Whether another line of this machine fits in.</summary>
    public bool Enter(IPAddress machine)
    {
        lock (present)
        {
            var count = present.GetValueOrDefault(machine);
            if (count < mostOfOne) present[machine] = count + 1;
            return count < mostOfOne;
        }
    }

    public void Leave(IPAddress machine)
    {
        lock (present) if (--present[machine] == 0) present.Remove(machine);
    }
}
