using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Vorn.Protocol;

/// <summary>
/// Reads the fields of one message for the generated code. Each method takes the offset of a value, reads the value and
/// the next tag (0 at the end of the record), and returns the offset after that tag. This lets the generated loop keep
/// the offset in a register and test the tags in sequence, since fields nearly always arrive in field-number order.
/// Most methods are NoInlining so that all message types share one copy in the instruction cache.
/// </summary>
public ref struct MessageReader
{
    /// <summary>
    /// Number of zero bytes required after a message. A value (at most ten bytes) may be read past the end without a
    /// bounds check; the next ReadTag detects the overrun.
    /// </summary>
    internal const int Padding = 16;

    const int Varint = 0, Fixed64 = 1, Length = 2, GroupStart = 3, GroupEnd = 4, Fixed32 = 5;

    /// <summary>The smallest valid tag: field number 1, shifted past the three wire-type bits.</summary>
    const uint MinTag = 1 << 3;

    readonly ReadOnlySpan<byte> bytes;
    readonly MessagePool? pool;
    int limit;
    int depth;
    int records;

    /// <param name="padded">The message followed by <see cref="Padding"/> zero bytes.</param>
    internal MessageReader(ReadOnlySpan<byte> padded, MessagePool? pool)
    {
        bytes = padded;
        this.pool = pool;
        limit = padded.Length - Padding;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly int ReadTag(int offset, out uint tag)
    {
        if (offset >= limit)
        {
            if (offset > limit) Fail(offset, "a field runs past the end of its record");
            tag = 0;
            return offset;
        }
        tag = Load<byte>(offset);
        return tag is >= MinTag and < 0x80 ? offset + 1 : ReadLongTag(offset, out tag);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    readonly int ReadLongTag(int offset, out uint tag)
    {
        uint first = Load<byte>(offset), second = Load<byte>(offset + 1);
        if (first >= 0x80 && second is > 0 and < 0x80 && offset + 2 <= limit)
        {
            tag = (first & 0x7F) | second << 7;
            return offset + 2;
        }
        offset = ReadVarint(offset, out ulong value);
        if (offset > limit || value is < MinTag or > uint.MaxValue) Fail(offset, "a field has an invalid tag");
        tag = (uint)value;
        return offset;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadNumber<T>(int offset, out T value, out uint tag) where T : struct, IBinaryInteger<T>
    {
        offset = ReadVarint(offset, out ulong wide);
        value = T.CreateTruncating(wide);
        return ReadTag(offset, out tag);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly int ReadFixed<T>(int offset, out T value, out uint tag) where T : struct, IBinaryFloatingPointIeee754<T>
    {
        value = Load<T>(offset);
        return ReadTag(offset + Unsafe.SizeOf<T>(), out tag);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadString(int offset, out string? value, out uint tag)
    {
        offset = ReadLength(offset, out int length);
        value = Encoding.UTF8.GetString(bytes.Slice(offset, length));
        return ReadTag(offset + length, out tag);
    }

    public readonly int ReadBytes(int offset, out byte[]? value, out uint tag)
    {
        offset = ReadLength(offset, out int length);
        value = bytes.Slice(offset, length).ToArray();
        return ReadTag(offset + length, out tag);
    }

    /// <summary>Reads a nested record. If the field occurs again, it is merged into the existing record.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal int ReadRecord<T>(int offset, ref T? record, MessageType type, out uint tag) where T : Message =>
        ReadRecord(offset, record ??= Create<T>(type), out tag);

    /// <summary>Reads one element of a repeated record field.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal int ReadRecord<T>(int offset, List<T> list, MessageType type, out uint tag) where T : Message
    {
        var record = Create<T>(type);
        list.Add(record);
        return ReadRecord(offset, record, out tag);
    }

    /// <summary>Counts a record towards the limit. For callers that create records themselves.</summary>
    public void CountRecord()
    {
        if (++records > MessageCodec.MaxRecords) Fail(limit, "there are too many records");
    }

    /// <summary>The unchecked cast is safe: a MessageType and its pool queue only yield instances of that class.</summary>
    T Create<T>(MessageType type) where T : Message
    {
        CountRecord();
        return Unsafe.As<T>(pool is null ? type.Create() : pool.Take(type));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public int ReadRecord(int offset, Message record, out uint tag)
    {
        offset = ReadLength(offset, out int length);
        if (++depth > MessageCodec.MaxDepth) Fail(offset, "records are nested too deep");
        int outer = limit;
        limit = offset + length;
        offset = record.ReadMembers(ref this, offset);
        limit = outer;
        depth--;
        return ReadTag(offset, out tag);
    }

    /// <summary>Reads a repeated integer field: one value, or several if the field is packed.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public readonly int ReadNumbers<T>(int offset, List<T> numbers, ref uint tag) where T : struct, IBinaryInteger<T>
    {
        // A varint has at least one byte, so this bound makes the loop read exactly one value.
        int end = offset + 1;
        if ((tag & 7) == Length)
        {
            offset = ReadLength(offset, out int length);
            end = offset + length;
            if (length > 0 && Load<byte>(end - 1) >= 0x80) Fail(end, "packed numbers end within a number");
        }
        while (offset < end)
        {
            offset = ReadVarint(offset, out ulong wide);
            numbers.Add(T.CreateTruncating(wide));
        }
        return ReadTag(offset, out tag);
    }

    /// <summary>Stores a field whose tag the generated code doesn't recognise.</summary>
    /// <param name="declared">True if the schema declares the field number, which means the wire type is wrong.</param>
    public int KeepUnknown(int offset, Message message, bool declared, ref uint tag)
    {
        if (declared) Fail(offset, "a field has the wrong wire type");
        int end = Skip(offset, tag);
        if (end > limit) Fail(end, "a field runs past the end of its record");
        message.GetExtensionObject(true)!.Append(tag, bytes[offset..end]);
        return ReadTag(end, out tag);
    }

    int Skip(int offset, uint tag)
    {
        switch (tag & 7)
        {
            case Varint: return ReadVarint(offset, out _);
            case Fixed64: return offset + 8;
            case Length: return ReadLength(offset, out int length) + length;
            case GroupStart: return SkipGroup(offset, tag - GroupStart + GroupEnd);
            case Fixed32: return offset + 4;
            default: Fail(offset, "a field has an unknown wire type"); return 0;
        }
    }

    int SkipGroup(int offset, uint endTag)
    {
        if (++depth > MessageCodec.MaxDepth) Fail(offset, "groups are nested too deep");
        for (offset = ReadTag(offset, out uint tag); tag != endTag; offset = ReadTag(offset, out tag))
        {
            if (tag == 0) Fail(offset, "a group has no end");
            offset = Skip(offset, tag);
        }
        depth--;
        return offset;
    }

    readonly int ReadLength(int offset, out int length)
    {
        offset = ReadVarint(offset, out ulong wide);
        if (wide > int.MaxValue || (int)wide > limit - offset) Fail(offset, "a length runs past the end");
        length = (int)wide;
        return offset;
    }

    /// <summary>
    /// The usual byte-by-byte loop mispredicts its exit about half the time. This loads eight bytes at once, masks off
    /// everything after the first byte without a continuation bit, and packs the 7-bit groups together.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly int ReadVarint(int offset, out ulong value)
    {
        value = Load<byte>(offset);
        if (value < 0x80) return offset + 1;
        ulong word = Load<ulong>(offset);
        ulong ends = ~word & 0x8080808080808080;
        word &= (ends ^ (ends - 1)) & 0x7F7F7F7F7F7F7F7F;
        word -= (word & 0x7F007F007F007F00) >> 1;
        word = (word & 0x00003FFF00003FFF) | ((word & 0x3FFF00003FFF0000) >> 2);
        value = (word & 0x0FFFFFFF) | ((word & 0x0FFFFFFF00000000) >> 4);
        if (ends != 0) return offset + 1 + (BitOperations.TrailingZeroCount(ends) >> 3);

        // Only values of 2^56 and above, in practice negative numbers, get here.
        ulong ninth = Load<byte>(offset + 8), tenth = Load<byte>(offset + 9);
        value |= ninth << 56;
        if (ninth < 0x80) return offset + 9;
        if (tenth >= 0x80) Fail(offset, "a number is longer than ten bytes");
        value = value & long.MaxValue | tenth << 63;
        return offset + 10;
    }

    // No bounds check: callers never start past the end of the record, and the padding covers the overrun.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly T Load<T>(int offset) where T : struct =>
        Unsafe.ReadUnaligned<T>(ref Unsafe.Add(ref MemoryMarshal.GetReference(bytes), offset));

    [DoesNotReturn]
    static void Fail(int offset, string what) => throw new BrokenMessageException($"{what} (at byte {offset})");
}
