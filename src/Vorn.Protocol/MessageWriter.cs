/*
 * Encodes a message tree into one pooled array, filling it from the end towards the front.
 * MessageCodec.Encode calls WriteMessage, the WriteMembers methods call the Write overloads, and a
 * nested record comes back into WriteMessage. All bytes pass through Reserve, which moves start
 * down and grows the array when too little room is left in front. Written must be copied before
 * Dispose gives the array back.
 */
using System.Buffers;
using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Vorn.Protocol;

/// <summary>
/// Fills its buffer backwards, so a record's length is known by the time its length prefix is written.
/// Fields, list elements and the parts of each field must therefore be written in reverse order.
/// </summary>
public ref struct MessageWriter
{
    readonly ArrayPool<byte> arrayPool;
    byte[] buffer;
    int start;
    int depth;

    internal MessageWriter(ArrayPool<byte> arrayPool)
    {
        this.arrayPool = arrayPool;
        buffer = arrayPool.Rent(1024);
        start = buffer.Length;
    }

    internal readonly ReadOnlySpan<byte> Written => buffer.AsSpan(start);

    internal readonly void Dispose() => arrayPool.Return(buffer);

    internal void WriteMessage(Message message)
    {
        // The outermost message enters at 0, so 100 levels may nest below it, as many as the
        // reader accepts.
        if (depth++ > MessageCodec.MaxDepth) throw new InvalidOperationException("The message is too deep or is cyclic.");
        // Written first, so unknown fields land behind the declared ones.
        if (message.GetExtensionObject(false) is { } unknown) unknown.Bytes.CopyTo(Reserve(unknown.Bytes.Length));
        message.WriteMembers(ref this);
        depth--;
    }

    public void Write(uint tag, int value)
    {
        // The cast sign-extends, so a negative value such as -1 takes ten bytes.
        WriteVarint((ulong)value);
        WriteVarint(tag);
    }

    public void Write(uint tag, uint value)
    {
        WriteVarint(value);
        WriteVarint(tag);
    }

    public void Write(uint tag, long value)
    {
        WriteVarint((ulong)value);
        WriteVarint(tag);
    }

    public void Write(uint tag, ulong value)
    {
        WriteVarint(value);
        WriteVarint(tag);
    }

    public void Write(uint tag, float value)
    {
        BinaryPrimitives.WriteSingleLittleEndian(Reserve(4), value);
        WriteVarint(tag);
    }

    public void Write(uint tag, double value)
    {
        BinaryPrimitives.WriteDoubleLittleEndian(Reserve(8), value);
        WriteVarint(tag);
    }

    public void Write(uint tag, string? value)
    {
        if (value is null) return;
        int length = Encoding.UTF8.GetByteCount(value);
        Encoding.UTF8.GetBytes(value, Reserve(length));
        WriteLength(tag, length);
    }

    public void Write(uint tag, byte[]? value)
    {
        if (value is null) return;
        value.CopyTo(Reserve(value.Length));
        WriteLength(tag, value.Length);
    }

    public void Write(uint tag, Message? record)
    {
        if (record is null) return;
        // Counted from the end, because Grow may replace the buffer and shift start.
        int writtenBefore = buffer.Length - start;
        WriteMessage(record);
        WriteLength(tag, buffer.Length - start - writtenBefore);
    }

    void WriteLength(uint tag, int length)
    {
        WriteVarint((uint)length);
        WriteVarint(tag);
    }

    void WriteVarint(ulong value)
    {
        // One byte per 7 bits: the top bit of 300 is bit 8, so (8 + 7) / 7 gives 2 bytes, 0xAC
        // 0x02. Zero takes one byte.
        int size = (BitOperations.Log2(value | 1) + 7) / 7;
        var bytes = Reserve(size);
        for (int i = 0; i < size - 1; i++, value >>= 7) bytes[i] = (byte)(value | 0x80);
        bytes[size - 1] = (byte)value;
    }

    /// <summary>
    /// The span may hold old pool contents and is valid only until the next Reserve, so fill it at
    /// once.
    /// </summary>
    Span<byte> Reserve(int length)
    {
        if (length > start) Grow(length);
        start -= length;
        return buffer.AsSpan(start, length);
    }

    void Grow(int length)
    {
        int written = buffer.Length - start;
        // Subtracting keeps a huge length from overflowing the sum.
        if (length > MessageCodec.MaxLength - written) throw new InvalidOperationException("The message is too long to be sent.");
        byte[] larger = arrayPool.Rent(Math.Max(2 * buffer.Length, written + length));
        Written.CopyTo(larger.AsSpan(larger.Length - written));
        arrayPool.Return(buffer);
        buffer = larger;
        start = larger.Length - written;
    }
}
