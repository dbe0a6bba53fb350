namespace Vorn.Net;

/// <summary>
/// Idle arrays for the bodies of messages, for any thread. A handler takes the length of the array for that of the body,
/// so they are kept by their exact length: messages of one kind have few.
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

    /// <summary>Takes an array that nobody reads any more.</summary>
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
