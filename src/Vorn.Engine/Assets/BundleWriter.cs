namespace Vorn.Engine;

/// <summary>Makes the file of a bundle.</summary>
/// <param name="id">The name by which assets of other bundles refer to it: its path without extension.</param>
public sealed class BundleWriter(string id)
{
    readonly List<BundleEntry> entries = [];
    readonly List<ReadOnlyMemory<byte>> contents = [];
    long length;

    /// <summary>The first one added is what the bundle stands for.</summary>
    public void Add(string name, string type, ReadOnlyMemory<byte> data)
    {
        entries.Add(new BundleEntry(name, type, length, data.Length));
        contents.Add(data);
        length += data.Length;
    }

    public void Write(Stream into)
    {
        var manifest = BundleFormat.WriteManifest(id, entries);
        Span<byte> head = stackalloc byte[BundleFormat.HeadLength];
        BundleFormat.WriteHead(head, manifest.Length);
        into.Write(head);
        into.Write(manifest);
        foreach (var data in contents) into.Write(data.Span);
    }

    public byte[] ToArray()
    {
        using var file = new MemoryStream();
        Write(file);
        return file.ToArray();
    }
}
