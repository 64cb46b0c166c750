/*
 * Reads and writes single values in a NetBitStream's byte buffer, little-endian, using BodyLength
 * as the cursor. A writer calls BeginWrite, then the Write methods, then EncodeHeader; a reader
 * calls BeginRead, then the Read methods in the order written, since no type tags are stored.
 * Everything takes its bytes through Next, which refuses to pass the body's end. Strings and
 * records share one block form, a two-byte length followed by the bytes.
 */
using System.Buffers.Binary;
using System.Text;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Protocol.Spare;

/// <summary>A frame that is read and written value by value. Battles send whole records.</summary>
public static class FrameValues
{
    extension(NetBitStream)
    {
        public static ushort BYTE_LEN => 1;
        public static ushort SHORT16_LEN => 2;
        public static ushort INT32_LEN => 4;
        public static ushort FLOAT_LEN => 4;
    }

    extension(NetBitStream frame)
    {
        // Call it after the last write: Length grows with each value, and an earlier header would
        // hold a shorter size.
        public void EncodeHeader() => BinaryPrimitives.WriteUInt16LittleEndian(frame.BYTES, (ushort)frame.Length);

        public void BeginWrite(ushort msgid)
        {
            frame.BodyLength = 0;
            frame.WriteUShort(msgid);
        }

        public void BeginRead(NetPacket packet, out ushort msgid)
        {
            frame.Take(packet);
            frame.BodyLength = 0;
            frame.ReadUShort(out msgid);
        }

        public void BeginRead2(NetPacket packet)
        {
            frame.Take(packet);
            // Steps over the message id without reading it, so the next read starts at the first
            // value.
            frame.BodyLength = NetBitStream.identifier_length;
        }

        void Take(NetPacket packet)
        {
            packet._bytes.CopyTo(frame.BYTES, 0);
            frame._socket = packet._peer;
        }

        public void Append(byte[] source, int sourceIndex, int selfIndex, int length)
        {
            // Throws if either range doesn't fit, before RecvOffset moves.
            Buffer.BlockCopy(source, sourceIndex, frame.BYTES, selfIndex, length);
            frame.RecvOffset += (ushort)length;
        }

        /// <summary>The next bytes of the body, or nothing when they would pass its end: values then read as 0 and are not written.</summary>
        Span<byte> Next(int size)
        {
            // A refused request leaves the cursor alone. With a limit of 100 and BodyLength at 98,
            // four bytes are refused but a following two-byte value still fits.
            if (frame.BodyLength + size > Math.Min(NetBitStream.max_body_length, frame.BYTES.Length - NetBitStream.header_length)) return default;
            var next = frame.BYTES.AsSpan(frame.Length, size);
            frame.BodyLength += (ushort)size;
            return next;
        }

        public void WriteByte(byte value)
        {
            if (frame.Next(NetBitStream.BYTE_LEN) is [_, ..] room) room[0] = value;
        }

        public void ReadByte(out byte value) => value = frame.Next(NetBitStream.BYTE_LEN) is [var first, ..] ? first : (byte)0;

        // Sent as the character 1 or 0, bytes 49 and 48, not as a binary 1 or 0.
        public void WriteBool(bool value) => frame.WriteByte(value ? (byte)'1' : (byte)'0');

        public void ReadBool(out bool value)
        {
            frame.ReadByte(out var letter);
            // Any other byte reads as false, including the 0 that ReadByte gives at the end.
            value = letter == '1';
        }

        // The cast keeps the bits: -1 travels as 65535 and ReadShort turns it back.
        public void WriteShort(short value) => frame.WriteUShort((ushort)value);

        public void ReadShort(out short value)
        {
            frame.ReadUShort(out var bits);
            value = (short)bits;
        }

        // The Try form returns false on the empty span from Next, where the plain form would
        // throw.
        public void WriteUShort(ushort value) => BinaryPrimitives.TryWriteUInt16LittleEndian(frame.Next(NetBitStream.SHORT16_LEN), value);
        public void ReadUShort(out ushort value) => BinaryPrimitives.TryReadUInt16LittleEndian(frame.Next(NetBitStream.SHORT16_LEN), out value);

        public void WriteInt(int value) => BinaryPrimitives.TryWriteInt32LittleEndian(frame.Next(NetBitStream.INT32_LEN), value);
        public void ReadInt(out int value) => BinaryPrimitives.TryReadInt32LittleEndian(frame.Next(NetBitStream.INT32_LEN), out value);

        public void WriteUInt(uint value) => BinaryPrimitives.TryWriteUInt32LittleEndian(frame.Next(NetBitStream.INT32_LEN), value);
        public void ReadUInt(out uint value) => BinaryPrimitives.TryReadUInt32LittleEndian(frame.Next(NetBitStream.INT32_LEN), out value);

        public void WriteFloat(float value) => BinaryPrimitives.TryWriteSingleLittleEndian(frame.Next(NetBitStream.FLOAT_LEN), value);
        public void ReadFloat(out float value) => BinaryPrimitives.TryReadSingleLittleEndian(frame.Next(NetBitStream.FLOAT_LEN), out value);

        public void WriteString(string value) => frame.WriteBlock(Encoding.UTF8.GetBytes(value));
        public void ReadString(out string value) => value = frame.ReadBlock() is { } block ? Encoding.UTF8.GetString(block) : "";

        public void WriteObject<T>(T value) where T : BattleRecord => frame.WriteBlock(Codec.Encode(value));
        public void ReadObject<T>(out T? value) where T : BattleRecord => value = frame.ReadBlock() is { } block ? Codec.Decode<T>(block) : null;

        void WriteBlock(byte[] block)
        {
            // Prefix and content are claimed together, so a block that doesn't fit leaves no stray
            // length behind. Five bytes claim seven.
            var room = frame.Next(NetBitStream.SHORT16_LEN + block.Length);
            if (room.IsEmpty) return;
            BinaryPrimitives.WriteUInt16LittleEndian(room, (ushort)block.Length);
            block.CopyTo(room[NetBitStream.SHORT16_LEN..]);
        }

        byte[]? ReadBlock()
        {
            var start = frame.BodyLength;
            frame.ReadUShort(out var length);
            // A moved cursor proves that the prefix was read, since a length of 0 alone could also
            // mean no room. Zero skips Next, whose empty span would look like failure. From 2, a
            // length of 5 moves the cursor to 4, then 9, and the last five bytes are returned.
            if (frame.BodyLength > start && (length == 0 || !frame.Next(length).IsEmpty)) return frame.BYTES[(frame.Length - length)..frame.Length];
            // Gives the prefix back, so a failed block consumes nothing.
            frame.BodyLength = start;
            return null;
        }
    }
}
