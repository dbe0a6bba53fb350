using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Vorn.Protocol;

/// <summary>
/// Reads the fields of one message for the generated code. Each method takes the place of a value and returns the place
/// behind the tag that follows it, which it hands out as well (0 at the end of the record). So the generated loop keeps
/// its place in a register and compares one tag after the other: members nearly always come in the order of their numbers.
/// Most methods refuse to be inlined, because the readers of many kinds of messages have to share the processor's caches.
/// </summary>
public ref struct MessageReader
{
    /// <summary>
    /// Readable bytes that have to follow a message, all 0. A value may be read past the end, which the next look for a
    /// tag then finds; the longest value, a number, has ten bytes.
    /// </summary>
    internal const int Padding = 16;

    const int Varint = 0, Fixed64 = 1, Length = 2, GroupStart = 3, GroupEnd = 4, Fixed32 = 5;

    /// <summary>The number of a field, which is 1 at least, stands above three bits for its wire form.</summary>
    const uint FirstTag = 1 << 3;

    readonly ReadOnlySpan<byte> bytes;
    readonly MessagePool? pool;
    int limit;
    int depth;
    int records;

    /// <param name="padded">The message and its padding.</param>
    internal MessageReader(ReadOnlySpan<byte> padded, MessagePool? pool)
    {
        bytes = padded;
        this.pool = pool;
        limit = padded.Length - Padding;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly int ReadTag(int at, out uint tag)
    {
        if (at >= limit)
        {
            if (at > limit) Fail(at, "a field runs past the end of its record");
            tag = 0;
            return at;
        }
        tag = Load<byte>(at);
        return tag is >= FirstTag and < 0x80 ? at + 1 : ReadLongTag(at, out tag);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    readonly int ReadLongTag(int at, out uint tag)
    {
        uint first = Load<byte>(at), second = Load<byte>(at + 1);
        if (first >= 0x80 && second is > 0 and < 0x80 && at + 2 <= limit)
        {
            tag = (first & 0x7F) | second << 7;
            return at + 2;
        }
        at = ReadVarint(at, out ulong value);
        if (at > limit || value is < FirstTag or > uint.MaxValue) Fail(at, "a field has no number");
        tag = (uint)value;
        return at;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadNumber<T>(int at, out T value, out uint tag) where T : struct, IBinaryInteger<T>
    {
        at = ReadVarint(at, out ulong wide);
        value = T.CreateTruncating(wide);
        return ReadTag(at, out tag);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly int ReadFixed<T>(int at, out T value, out uint tag) where T : struct, IBinaryFloatingPointIeee754<T>
    {
        value = Load<T>(at);
        return ReadTag(at + Unsafe.SizeOf<T>(), out tag);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadString(int at, out string? value, out uint tag)
    {
        at = ReadLength(at, out int length);
        value = Encoding.UTF8.GetString(bytes.Slice(at, length));
        return ReadTag(at + length, out tag);
    }

    public readonly int ReadBytes(int at, out byte[]? value, out uint tag)
    {
        at = ReadLength(at, out int length);
        value = bytes.Slice(at, length).ToArray();
        return ReadTag(at + length, out tag);
    }

    /// <summary>Reads a record. One that comes again adds to what is there.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal int ReadRecord<T>(int at, ref T? record, MessageType type, out uint tag) where T : Message =>
        ReadRecord(at, record ??= Create<T>(type), out tag);

    /// <summary>Reads the next record of a list.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal int ReadRecord<T>(int at, List<T> list, MessageType type, out uint tag) where T : Message
    {
        var record = Create<T>(type);
        list.Add(record);
        return ReadRecord(at, record, out tag);
    }

    /// <summary>For whoever makes the record itself.</summary>
    public void CountRecord()
    {
        if (++records > MessageCodec.MaxRecords) Fail(limit, "there are too many records");
    }

    /// <summary>Not checked: the type of a class makes, and the pool keeps under it, objects of that class alone.</summary>
    T Create<T>(MessageType type) where T : Message
    {
        CountRecord();
        return Unsafe.As<T>(pool is null ? type.Create() : pool.Take(type));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public int ReadRecord(int at, Message record, out uint tag)
    {
        at = ReadLength(at, out int length);
        if (++depth > MessageCodec.MaxDepth) Fail(at, "records are nested too deep");
        int outer = limit;
        limit = at + length;
        at = record.ReadMembers(ref this, at);
        limit = outer;
        depth--;
        return ReadTag(at, out tag);
    }

    /// <summary>Reads one number of a list, or several that are packed in one field.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadNumbers<T>(int at, List<T> numbers, ref uint tag) where T : struct, IBinaryInteger<T>
    {
        // A number takes a byte at least, so that this end lets one be read.
        int end = at + 1;
        if ((tag & 7) == Length)
        {
            at = ReadLength(at, out int length);
            end = at + length;
            if (length > 0 && Load<byte>(end - 1) >= 0x80) Fail(end, "packed numbers end within a number");
        }
        while (at < end)
        {
            at = ReadVarint(at, out ulong wide);
            numbers.Add(T.CreateTruncating(wide));
        }
        return ReadTag(at, out tag);
    }

    /// <summary>Keeps a field that the generated code has no place for.</summary>
    /// <param name="declared">Whether its number is one of the message: then its wire form must be wrong.</param>
    public int KeepUnknown(int at, Message message, bool declared, ref uint tag)
    {
        if (declared) Fail(at, "a field has the wrong wire form");
        int end = Skip(at, tag);
        if (end > limit) Fail(end, "a field runs past the end of its record");
        message.GetExtensionObject(true)!.Append(tag, bytes[at..end]);
        return ReadTag(end, out tag);
    }

    int Skip(int at, uint tag)
    {
        switch (tag & 7)
        {
            case Varint: return ReadVarint(at, out _);
            case Fixed64: return at + 8;
            case Length: return ReadLength(at, out int length) + length;
            case GroupStart: return SkipGroup(at, tag - GroupStart + GroupEnd);
            case Fixed32: return at + 4;
            default: Fail(at, "a field has no known wire form"); return 0;
        }
    }

    int SkipGroup(int at, uint endTag)
    {
        if (++depth > MessageCodec.MaxDepth) Fail(at, "groups are nested too deep");
        for (at = ReadTag(at, out uint tag); tag != endTag; at = ReadTag(at, out tag))
        {
            if (tag == 0) Fail(at, "a group has no end");
            at = Skip(at, tag);
        }
        depth--;
        return at;
    }

    readonly int ReadLength(int at, out int length)
    {
        at = ReadVarint(at, out ulong wide);
        if (wide > int.MaxValue || (int)wide > limit - at) Fail(at, "a length runs past the end");
        length = (int)wide;
        return at;
    }

    /// <summary>
    /// The usual loop over the bytes of a number guesses wrong about its end every other time, so this takes eight bytes
    /// at once, cuts them off behind the first that has no high bit, and closes the gaps between the parts of seven bits.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly int ReadVarint(int at, out ulong value)
    {
        value = Load<byte>(at);
        if (value < 0x80) return at + 1;
        ulong word = Load<ulong>(at);
        ulong ends = ~word & 0x8080808080808080;
        word &= (ends ^ (ends - 1)) & 0x7F7F7F7F7F7F7F7F;
        word -= (word & 0x7F007F007F007F00) >> 1;
        word = (word & 0x00003FFF00003FFF) | ((word & 0x3FFF00003FFF0000) >> 2);
        value = (word & 0x0FFFFFFF) | ((word & 0x0FFFFFFF00000000) >> 4);
        if (ends != 0) return at + 1 + (BitOperations.TrailingZeroCount(ends) >> 3);

        // Negative numbers, and no others, have a ninth and a tenth byte.
        ulong ninth = Load<byte>(at + 8), tenth = Load<byte>(at + 9);
        value |= ninth << 56;
        if (ninth < 0x80) return at + 9;
        if (tenth >= 0x80) Fail(at, "a number is longer than ten bytes");
        value = value & long.MaxValue | tenth << 63;
        return at + 10;
    }

    // Not checked: every caller is at the end of the record at most, behind which is the padding.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly T Load<T>(int at) where T : struct =>
        Unsafe.ReadUnaligned<T>(ref Unsafe.Add(ref MemoryMarshal.GetReference(bytes), at));

    [DoesNotReturn]
    static void Fail(int at, string what) => throw new BrokenMessageException($"{what} (at byte {at})");
}
