namespace Vorn.Net;

/// <summary>
/// Thread-safe pool of message body arrays. Handlers use the array length as the body length, so arrays are pooled by exact
/// length. That works because each message type has only a few distinct lengths.
/// </summary>
sealed class BodyPool
{
    const int MaxLength = 4096;
    const int MaxIdleBytes = 1 << 20;

    readonly Lock locker = new();
    readonly Stack<byte[]>?[] idle = new Stack<byte[]>[MaxLength + 1];
    int idleBytes;

    public byte[] Rent(int length)
    {
        if (length is 0 or > MaxLength) return length == 0 ? [] : new byte[length];
        lock (locker)
        {
            if (idle[length]?.TryPop(out var body) != true) return new byte[length];
            idleBytes -= length;
            return body!;
        }
    }

    /// <summary>The caller must not use the array afterwards.</summary>
    public void Return(byte[] body)
    {
        if (body.Length is 0 or > MaxLength) return;
        lock (locker)
        {
            if (idleBytes + body.Length > MaxIdleBytes) return;
            idleBytes += body.Length;
            (idle[body.Length] ??= new Stack<byte[]>()).Push(body);
        }
    }
}
