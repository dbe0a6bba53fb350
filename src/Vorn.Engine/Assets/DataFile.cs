namespace Vorn.Engine;

/// <summary>The raw contents of a packed file.</summary>
public sealed class DataFile(byte[] bytes) : Asset
{
    public byte[] Bytes { get; } = bytes;

    public string Text => Utf8Text.Decode(Bytes);
}
