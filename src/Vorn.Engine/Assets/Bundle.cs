namespace Vorn.Engine;

/// <summary>An open bundle of assets. Each is read when it is first asked for; asked again, the same one answers.</summary>
public sealed class Bundle
{
    readonly Bundles owner;
    readonly BundleData data;
    readonly long dataStart;
    readonly BundleEntry[] entries;
    readonly EngineObject?[] taken;
    readonly bool[] busy;
    bool closed;

    internal Bundle(Bundles owner, BundleData data)
    {
        this.owner = owner;
        this.data = data;
        if (data.Length < BundleFormat.HeadLength) throw new InvalidDataException("it is no bundle");
        Span<byte> head = stackalloc byte[BundleFormat.HeadLength];
        data.Read(0, head);
        var manifest = new byte[BundleFormat.ReadHead(head, data.Length - head.Length)];
        data.Read(head.Length, manifest);
        dataStart = head.Length + manifest.Length;
        (Id, entries) = BundleFormat.ReadManifest(manifest, data.Length - dataStart);
        Names = [.. entries.Select(static entry => entry.Name)];
        taken = new EngineObject?[entries.Length];
        busy = new bool[entries.Length];
    }

    /// <summary>Its path without extension; assets of other bundles refer to it by this name.</summary>
    public string Id { get; }

    /// <summary>Of all assets, in their order; the first one is what the bundle stands for.</summary>
    public IReadOnlyList<string> Names { get; }

    /// <summary>None when there is no such asset, or when it is broken, which is logged.</summary>
    public EngineObject? Load(string name) => Load(name, typeof(EngineObject));

    /// <summary>All assets that can be read, in their order.</summary>
    public List<EngineObject> LoadAll()
    {
        var all = new List<EngineObject>(entries.Length);
        for (var i = 0; i < entries.Length; i++)
        {
            if (Take(i) is { } asset) all.Add(asset);
        }
        return all;
    }

    public List<Sprite> LoadSprites()
    {
        var sprites = new List<Sprite>(entries.Length);
        for (var i = 0; i < entries.Length; i++)
        {
            if (owner.Types.Find(entries[i].Type) == typeof(Sprite) && Take(i) is Sprite sprite) sprites.Add(sprite);
        }
        return sprites;
    }

    /// <summary>Closes it. Nothing more can be read from it, and no reference leads into it.</summary>
    /// <param name="destroyTaken">Also destroys what was taken out of it; else that lives on.</param>
    public void Unload(bool destroyTaken = false)
    {
        if (closed) return;
        closed = true;
        owner.Forget(this);
        data.Release();
        if (!destroyTaken) return;
        foreach (var thing in taken)
        {
            if (thing is SceneObject template) template.DestroyNow();
            else (thing as Asset)?.Destroy();
        }
    }

    /// <param name="name">None for the first asset.</param>
    /// <param name="type">An asset of another type isn't even read.</param>
    internal EngineObject? Load(string? name, Type type)
    {
        var index = name == null ? 0 : Array.FindIndex(entries, entry => entry.Name == name);
        if (index < 0 || index >= entries.Length) return null;
        return type.IsAssignableFrom(owner.Types.Find(entries[index].Type) ?? type) ? Take(index) : null;
    }

    EngineObject? Take(int index)
    {
        if (taken[index].Exists()) return taken[index];
        // Closed, or an asset that refers to itself by way of others.
        if (closed || busy[index]) return null;
        var entry = entries[index];
        taken[index] = null;
        busy[index] = true;
        try
        {
            var input = new AssetInput(owner.App, entry.Name, owner, data, dataStart + entry.Offset, entry.Length);
            taken[index] = owner.Types.Read(entry.Type, input);
            var more = input.Problems.Count > 1 ? $" (and {input.Problems.Count - 1} more)" : "";
            if (input.Problems.Count > 0) owner.App.Log.Warning($"{Describe(entry)}: {input.Problems[0].Text}{more}");
        }
        catch (Exception e)
        {
            owner.App.Log.Error($"{Describe(entry)} can't be read: {e.Message}");
        }
        finally
        {
            busy[index] = false;
        }
        return taken[index];
    }

    string Describe(in BundleEntry entry) => $"Asset '{entry.Name}' of bundle '{Id}'";
}
