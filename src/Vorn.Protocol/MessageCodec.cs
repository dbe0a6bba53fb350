using System.Buffers;
using System.Runtime.CompilerServices;

namespace Vorn.Protocol;

/// <summary>Encodes and decodes messages. Safe to call from any thread.</summary>
public static class MessageCodec
{
    /// <summary>Maximum size of an encoded message in bytes, for both encoding and decoding.</summary>
    public const int MaxLength = 8 * 1024 * 1024;

    /// <summary>Maximum nesting depth. Prevents a stack overflow from hostile input or a cyclic message.</summary>
    public const int MaxDepth = 100;

    /// <summary>Maximum records per decode. An empty record is two bytes on the wire but far larger in memory.</summary>
    public const int MaxRecords = 250_000;

    const int StackBufferSize = 1024;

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

    /// <exception cref="BrokenMessageException">The bytes are not a valid message of this type.</exception>
    public static T Decode<T>(ReadOnlySpan<byte> bytes) where T : Message, new()
    {
        var message = new T();
        Decode(bytes, message);
        return message;
    }

    /// <summary>Decodes into a new or reset message. Nested records come from the pool, if one is given.</summary>
    /// <exception cref="BrokenMessageException">The bytes are invalid; the message is left partly filled.</exception>
    [SkipLocalsInit]
    public static void Decode(ReadOnlySpan<byte> bytes, Message message, MessagePool? pool = null)
    {
        if (bytes.Length > MaxLength) throw new BrokenMessageException($"{bytes.Length} bytes exceed the maximum message length");
        int size = bytes.Length + MessageReader.Padding;
        if (size <= StackBufferSize)
        {
            Span<byte> buffer = stackalloc byte[StackBufferSize];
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

    /// <param name="padded">Scratch buffer for the bytes plus <see cref="MessageReader.Padding"/>.</param>
    static void Decode(ReadOnlySpan<byte> bytes, Span<byte> padded, Message message, MessagePool? pool)
    {
        bytes.CopyTo(padded);
        padded[bytes.Length..].Clear();
        var reader = new MessageReader(padded, pool);
        message.ReadMembers(ref reader, 0);
    }
}
