namespace Vorn.Net;

/// <summary>Joins the parts of a message in the order of their arrival. As long as none has begun, it takes nothing.</summary>
public struct BodyBufCombiner
{
    /// <summary>As many parts as a message can have, each as long as it can be.</summary>
    const int MaxLength = byte.MaxValue * (ushort.MaxValue - 4);

    readonly int maxCount;
    int currentIndex = 1;
    int start, end;
    byte[]? outputBuffer;

    /// <param name="firstPart">Its array, still without its bytes. For most messages it is all.</param>
    internal BodyBufCombiner(byte[] firstPart, int packCount)
    {
        outputBuffer = firstPart;
        end = firstPart.Length;
        maxCount = packCount;
    }

    /// <summary>The body that has been joined so far.</summary>
    public byte[] OutputData
    {
        get
        {
            Array.Resize(ref outputBuffer, end);
            return outputBuffer;
        }
    }

    /// <summary>Begins the next part.</summary>
    public void Add(int packLength, int packIndex)
    {
        if (outputBuffer == null) return;
        if (end + packLength > MaxLength) throw new InvalidDataException("a message has no end");
        currentIndex = packIndex;
        start = end;
        end += packLength;
        if (end > outputBuffer.Length) Array.Resize(ref outputBuffer, Math.Max(end, 2 * outputBuffer.Length));
    }

    /// <param name="offset">Where in the part the bytes belong.</param>
    public readonly void WriteBytes(ReadOnlySpan<byte> source, int offset)
    {
        if (outputBuffer != null) source.CopyTo(outputBuffer.AsSpan(start + offset));
    }

    public readonly bool IsAllPkgsComplete() => outputBuffer != null && currentIndex == maxCount;
}
