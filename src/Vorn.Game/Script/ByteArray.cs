namespace Vorn.Core;

/// <summary>A byte buffer passed to or from Lua.</summary>
public sealed class ByteArray
{
    public ByteArray() { }

    internal ByteArray(byte[]? data) => SetData(data);

    public byte[] Data { get; private set; } = [];

    /// <summary>The script's read offset.</summary>
    public int Position { get; set; }

    /// <summary>Wraps the array without copying it and resets the read offset.</summary>
    public void SetData(byte[]? data)
    {
        Data = data ?? [];
        Position = 0;
    }
}
