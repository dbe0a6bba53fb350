using System.Buffers;
using System.Runtime.CompilerServices;

namespace Vorn.Protocol;

/// <summary>Turns messages into bytes and back, on any thread.</summary>
public static class MessageCodec
{
    /// <summary>Bytes of one encoded message, in either direction.</summary>
    public const int MaxLength = 8 * 1024 * 1024;

    /// <summary>Records in records. It keeps hostile input and messages that hold themselves from using up the stack.</summary>
    public const int MaxDepth = 100;

    /// <summary>Records that one decoding may make: two bytes are enough for an empty one, which takes far more memory.</summary>
    public const int MaxRecords = 250_000;

    const int OnStack = 1024;

    public static byte[] Encode(Message message)
    {
        var writer = new MessageWriter(ArrayPool<byte>.Shared);
        try
        {
            writer.WriteMessage(message);
            return writer.Written.ToArray();
        }
        finally
        {
            writer.Dispose();
        }
    }

    /// <exception cref="BrokenMessageException">The bytes are no such message.</exception>
    public static T Decode<T>(ReadOnlySpan<byte> bytes) where T : Message, new()
    {
        var message = new T();
        Decode(bytes, message);
        return message;
    }

    /// <summary>Fills a message that is in its first state. Its records come from the pool, or are new without one.</summary>
    /// <exception cref="BrokenMessageException">The message is then filled in part and of no use.</exception>
    [SkipLocalsInit]
    public static void Decode(ReadOnlySpan<byte> bytes, Message message, MessagePool? pool = null)
    {
        if (bytes.Length > MaxLength) throw new BrokenMessageException($"{bytes.Length} bytes are more than a message may have");
        int size = bytes.Length + MessageReader.Padding;
        if (size <= OnStack)
        {
            Span<byte> buffer = stackalloc byte[OnStack];
            Decode(bytes, buffer[..size], message, pool);
            return;
        }
        byte[] rented = ArrayPool<byte>.Shared.Rent(size);
        try
        {
            Decode(bytes, rented.AsSpan(0, size), message, pool);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(rented);
        }
    }

    /// <param name="padded">Room for the bytes and the padding that the reader needs behind them.</param>
    static void Decode(ReadOnlySpan<byte> bytes, Span<byte> padded, Message message, MessagePool? pool)
    {
        bytes.CopyTo(padded);
        padded[bytes.Length..].Clear();
        var reader = new MessageReader(padded, pool);
        message.ReadMembers(ref reader, 0);
    }
}
