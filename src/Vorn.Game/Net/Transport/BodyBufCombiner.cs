namespace Vorn.Net;

/// <summary>Reassembles a multi-part message in arrival order. A default instance ignores all input.</summary>
public struct BodyBufCombiner
{
    /// <summary>The maximum part count times the maximum part length.</summary>
    const int MaxLength = byte.MaxValue * (ushort.MaxValue - 4);

    readonly int maxCount;
    int currentIndex = 1;
    int start, end;
    byte[]? outputBuffer;

    /// <param name="firstPart">Unfilled buffer for the first part, which for most messages is the whole body.</param>
    internal BodyBufCombiner(byte[] firstPart, int packCount)
    {
        outputBuffer = firstPart;
        end = firstPart.Length;
        maxCount = packCount;
    }

    /// <summary>The body assembled so far.</summary>
    public byte[] OutputData
    {
        get
        {
            Array.Resize(ref outputBuffer, end);
            return outputBuffer;
        }
    }

    /// <summary>Starts the next part and grows the buffer to fit it.</summary>
    public void Add(int packLength, int packIndex)
    {
        if (outputBuffer == null) return;
        if (end + packLength > MaxLength) throw new InvalidDataException("a multi-part message exceeds the maximum length");
        currentIndex = packIndex;
        start = end;
        end += packLength;
        if (end > outputBuffer.Length) Array.Resize(ref outputBuffer, Math.Max(end, 2 * outputBuffer.Length));
    }

    /// <param name="offset">Byte offset within the current part.</param>
    public readonly void WriteBytes(ReadOnlySpan<byte> source, int offset)
    {
        if (outputBuffer != null) source.CopyTo(outputBuffer.AsSpan(start + offset));
    }

    public readonly bool IsAllPkgsComplete() => outputBuffer != null && currentIndex == maxCount;
}
