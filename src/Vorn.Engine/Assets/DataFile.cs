namespace Vorn.Engine;

/// <summary>A file of any kind, as it was packed.</summary>
public sealed class DataFile(byte[] bytes) : Asset
{
    public byte[] Bytes { get; } = bytes;

    public string Text => Utf8Text.Decode(Bytes);
}
