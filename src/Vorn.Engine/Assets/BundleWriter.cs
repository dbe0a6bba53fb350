namespace Vorn.Engine;

/// <summary>Builds a bundle file.</summary>
/// <param name="id">The bundle's path without extension; references from other bundles use this name.</param>
public sealed class BundleWriter(string id)
{
    readonly List<BundleEntry> entries = [];
    readonly List<ReadOnlyMemory<byte>> contents = [];
    long length;

    /// <summary>The first asset added becomes the bundle's main asset.</summary>
    public void Add(string name, string type, ReadOnlyMemory<byte> data)
    {
        entries.Add(new BundleEntry(name, type, length, data.Length));
        contents.Add(data);
        length += data.Length;
    }

    public void Write(Stream output)
    {
        var manifest = BundleFormat.WriteManifest(id, entries);
        Span<byte> header = stackalloc byte[BundleFormat.HeaderLength];
        BundleFormat.WriteHeader(header, manifest.Length);
        output.Write(header);
        output.Write(manifest);
        foreach (var data in contents) output.Write(data.Span);
    }

    public byte[] ToArray()
    {
        using var file = new MemoryStream();
        Write(file);
        return file.ToArray();
    }
}
