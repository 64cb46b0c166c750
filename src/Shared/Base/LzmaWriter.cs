namespace Tessarn.Shared.Base;

/// <summary>
/// Packs a text as an LZMA stream. The servers pack every answer: a general encoder makes thousands of objects for each, and all
/// commands wait while those are cleared away. This one takes the last likeness that it finds, and keeps its tables for the next text.
/// </summary>
sealed class LzmaWriter
{
    const int LiteralContext = 3, PositionBits = 2, LiteralSize = 0x300, States = 12, Positions = 1 << PositionBits;
    const int ShortestMatch = 2, ShortestFind = 3, LongestMatch = 273, HashBits = 13;
    /// <summary>With 3 bits of the last letter, and 2 of the place.</summary>
    public const byte Properties = PositionBits * 45 + LiteralContext;

    readonly ushort[] literals = new ushort[LiteralSize << LiteralContext], isMatch = new ushort[States * Positions];
    readonly ushort[] isRepeat = new ushort[States], isOlderRepeat = new ushort[States], isLongRepeat = new ushort[States * Positions];
    readonly ushort[] slots = new ushort[4 * 64], distances = new ushort[115], alignment = new ushort[16];
    readonly Lengths matchLengths = new(), repeatLengths = new();
    /// <summary>Where three letters stood last, counted from one.</summary>
    readonly int[] lastPlace = new int[1 << HashBits];

    byte[] output = new byte[4096];
    int written;
    ulong low;
    uint range;
    long pending;
    byte held;

    /// <summary>How long a likeness is: short, middle and long ones in tables of their own.</summary>
    sealed class Lengths
    {
        public readonly ushort[] Choice = new ushort[2], Short = new ushort[Positions * 8], Middle = new ushort[Positions * 8], Long = new ushort[256];
    }

    /// <summary>The packed stream, valid until the next call.</summary>
    public ReadOnlySpan<byte> Pack(ReadOnlySpan<byte> text)
    {
        ReadOnlySpan<ushort[]> tables =
        [
            literals, isMatch, isRepeat, isOlderRepeat, isLongRepeat, slots, distances, alignment,
            matchLengths.Choice, matchLengths.Short, matchLengths.Middle, matchLengths.Long,
            repeatLengths.Choice, repeatLengths.Short, repeatLengths.Middle, repeatLengths.Long,
        ];
        foreach (var table in tables) Array.Fill(table, (ushort)1024);
        Array.Clear(lastPlace);
        (written, low, range, pending, held) = (0, 0, uint.MaxValue, 1, 0);

        var (state, lastDistance) = (0, 0);
        for (var at = 0; at < text.Length;)
        {
            var position = at % Positions;
            var repeated = at > lastDistance ? Alike(text, at, lastDistance + 1) : 0;
            var (found, distance) = Find(text, at);
            if (repeated >= ShortestMatch && repeated + 1 >= found)
            {
                Bit(ref isMatch[state * Positions + position], 1);
                Bit(ref isRepeat[state], 1);
                Bit(ref isOlderRepeat[state], 0);
                Bit(ref isLongRepeat[state * Positions + position], 1);
                Length(repeatLengths, repeated, position);
                state = state < 7 ? 8 : 11;
                at = Advance(text, at, repeated);
            }
            else if (found >= ShortestFind)
            {
                Bit(ref isMatch[state * Positions + position], 1);
                Bit(ref isRepeat[state], 0);
                Length(matchLengths, found, position);
                Distance((uint)distance - 1, found);
                (lastDistance, state) = (distance - 1, state < 7 ? 7 : 10);
                at = Advance(text, at, found);
            }
            else
            {
                Bit(ref isMatch[state * Positions + position], 0);
                Literal(text[at], at > 0 ? text[at - 1] : (byte)0, state < 7 ? -1 : text[at - lastDistance - 1]);
                state = state < 4 ? 0 : state < 10 ? state - 3 : state - 6;
                at = Advance(text, at, 1);
            }
        }
        for (var i = 0; i < 5; i++) ShiftLow();
        return output.AsSpan(0, written);
    }

    static int Hash(ReadOnlySpan<byte> text, int at) => (int)((uint)(text[at] | text[at + 1] << 8 | text[at + 2] << 16) * 2654435761 >> (32 - HashBits));

    static int Alike(ReadOnlySpan<byte> text, int at, int distance)
    {
        var rest = text.Slice(at, Math.Min(LongestMatch, text.Length - at));
        return rest.CommonPrefixLength(text[(at - distance)..]);
    }

    (int Length, int Distance) Find(ReadOnlySpan<byte> text, int at)
    {
        if (at + ShortestFind > text.Length || lastPlace[Hash(text, at)] is not (> 0 and var place)) return default;
        var distance = at + 1 - place;
        return (Alike(text, at, distance), distance);
    }

    int Advance(ReadOnlySpan<byte> text, int at, int count)
    {
        for (var end = at + count; at < end; at++)
            if (at + ShortestFind <= text.Length) lastPlace[Hash(text, at)] = at + 1;
        return at;
    }

    /// <param name="expected">What stands where the last likeness would go on, or -1.</param>
    void Literal(byte letter, byte before, int expected)
    {
        var table = literals.AsSpan(LiteralSize * (before >> (8 - LiteralContext)), LiteralSize);
        var symbol = 1;
        for (var i = 7; i >= 0; i--)
        {
            var bit = letter >> i & 1;
            if (expected < 0) Bit(ref table[symbol], bit);
            else
            {
                var guess = expected >> i & 1;
                Bit(ref table[(1 + guess << 8) + symbol], bit);
                if (guess != bit) expected = -1;
            }
            symbol = symbol << 1 | bit;
        }
    }

    void Length(Lengths table, int length, int position)
    {
        length -= ShortestMatch;
        Bit(ref table.Choice[0], length < 8 ? 0 : 1);
        if (length < 8) Tree(table.Short.AsSpan(position * 8, 8), length, 3);
        else
        {
            Bit(ref table.Choice[1], length < 16 ? 0 : 1);
            if (length < 16) Tree(table.Middle.AsSpan(position * 8, 8), length - 8, 3);
            else Tree(table.Long, length - 16, 8);
        }
    }

    void Distance(uint distance, int length)
    {
        var bits = distance < 4 ? 0 : BitOperations.Log2(distance) - 1;
        var slot = distance < 4 ? (int)distance : (bits + 1) * 2 + (int)(distance >> bits & 1);
        Tree(slots.AsSpan(Math.Min(length - ShortestMatch, 3) * 64, 64), slot, 6);
        if (bits == 0) return;
        var start = (2u | (uint)slot & 1) << bits;
        if (slot < 14) ReverseTree(distances.AsSpan((int)start - slot), distance - start, bits);
        else
        {
            for (var i = bits - 1; i >= 4; i--) EvenBit(distance >> i & 1);
            ReverseTree(alignment, distance & 15, 4);
        }
    }

    void Tree(Span<ushort> table, int value, int bits)
    {
        for (var (i, node) = (bits - 1, 1); i >= 0; i--)
        {
            var bit = value >> i & 1;
            Bit(ref table[node], bit);
            node = node << 1 | bit;
        }
    }

    void ReverseTree(Span<ushort> table, uint value, int bits)
    {
        for (var (i, node) = (0, 1); i < bits; i++)
        {
            var bit = (int)(value >> i & 1);
            Bit(ref table[node], bit);
            node = node << 1 | bit;
        }
    }

    void Bit(ref ushort chance, int bit)
    {
        var bound = (range >> 11) * chance;
        if (bit == 0)
        {
            range = bound;
            chance += (ushort)(2048 - chance >> 5);
        }
        else
        {
            (low, range) = (low + bound, range - bound);
            chance -= (ushort)(chance >> 5);
        }
        Settle();
    }

    void EvenBit(uint bit)
    {
        range >>= 1;
        low += range * bit;
        Settle();
    }

    void Settle()
    {
        for (; range < 1 << 24; range <<= 8) ShiftLow();
    }

    /// <summary>A byte goes out once no carry can change it any more.</summary>
    void ShiftLow()
    {
        if (low is < 0xFF000000 or > uint.MaxValue)
        {
            var carry = (byte)(low >> 32);
            if (written + pending > output.Length) Array.Resize(ref output, (int)Math.Max(output.Length * 2, written + pending));
            for (; pending > 0; pending--, held = 0xFF) output[written++] = (byte)(held + carry);
            held = (byte)(low >> 24);
        }
        pending++;
        low = (low & 0x00FFFFFF) << 8;
    }
}
