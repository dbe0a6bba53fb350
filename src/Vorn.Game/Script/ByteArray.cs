namespace Vorn.Core;

/// <summary>Bytes on their way to a script or from one.</summary>
public sealed class ByteArray
{
    public ByteArray() { }

    internal ByteArray(byte[]? data) => SetData(data);

    public byte[] Data { get; private set; } = [];

    /// <summary>Where the script reads on.</summary>
    public int Position { get; set; }

    /// <summary>Takes the bytes as they are, without a copy, and reads from their start.</summary>
    public void SetData(byte[]? data) => (Data, Position) = (data ?? [], 0);
}
