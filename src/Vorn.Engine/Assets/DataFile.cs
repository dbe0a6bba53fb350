namespace Vorn.Engine;

/// <summary>A file of any kind, as it was packed.</summary>
public sealed class DataFile(byte[] bytes) : Asset
{
    public byte[] Bytes { get; } = bytes;

    /// <summary>Its bytes read as UTF-8, with or without byte order mark.</summary>
    public string Text => new StreamReader(new MemoryStream(Bytes)).ReadToEnd();
}
