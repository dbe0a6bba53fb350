namespace Vorn.Engine;

/// <summary>An open asset bundle. Each asset is loaded on first request and then cached.</summary>
public sealed class Bundle
{
    readonly Bundles owner;
    readonly BundleData data;
    readonly long dataStart;
    readonly BundleEntry[] entries;
    readonly EngineObject?[] loadedAssets;
    readonly bool[] isLoading;
    bool closed;

    internal Bundle(Bundles owner, BundleData data)
    {
        this.owner = owner;
        this.data = data;
        if (data.Length < BundleFormat.HeaderLength) throw new InvalidDataException("it is not a bundle");
        Span<byte> header = stackalloc byte[BundleFormat.HeaderLength];
        data.Read(0, header);
        var manifest = new byte[BundleFormat.ReadHeader(header, data.Length - header.Length)];
        data.Read(header.Length, manifest);
        dataStart = header.Length + manifest.Length;
        var (id, found) = BundleFormat.ReadManifest(manifest, data.Length - dataStart);
        Id = id;
        entries = found;
        Names = [.. entries.Select(static entry => entry.Name)];
        loadedAssets = new EngineObject?[entries.Length];
        isLoading = new bool[entries.Length];
    }

    /// <summary>The bundle's path without extension; references from other bundles use this name.</summary>
    public string Id { get; }

    /// <summary>The names of all assets in manifest order; the first is the bundle's main asset.</summary>
    public IReadOnlyList<string> Names { get; }

    /// <summary>Returns null if the asset is missing or corrupt; a corrupt asset is logged.</summary>
    public EngineObject? Load(string name) => Load(name, typeof(EngineObject));

    /// <summary>Loads all assets in manifest order, skipping those that fail.</summary>
    public List<EngineObject> LoadAll()
    {
        var all = new List<EngineObject>(entries.Length);
        for (var i = 0; i < entries.Length; i++)
        {
            if (LoadAt(i) is { } asset) all.Add(asset);
        }
        return all;
    }

    public List<Sprite> LoadSprites()
    {
        var sprites = new List<Sprite>(entries.Length);
        for (var i = 0; i < entries.Length; i++)
        {
            if (owner.Types.Find(entries[i].Type) == typeof(Sprite) && LoadAt(i) is Sprite sprite) sprites.Add(sprite);
        }
        return sprites;
    }

    /// <summary>Closes the bundle: nothing more can be loaded from it, and references to it no longer resolve.</summary>
    /// <param name="destroyLoaded">Also destroys the assets that were loaded from it; otherwise they stay valid.</param>
    public void Unload(bool destroyLoaded = false)
    {
        if (closed) return;
        closed = true;
        owner.Unregister(this);
        data.Release();
        if (!destroyLoaded) return;
        foreach (var asset in loadedAssets)
        {
            if (asset is SceneObject template) template.DestroyNow();
            else (asset as Asset)?.Destroy();
        }
    }

    /// <param name="name">Null for the main asset.</param>
    /// <param name="type">If the asset has another type, it is not loaded and the result is null.</param>
    internal EngineObject? Load(string? name, Type type)
    {
        var index = name == null ? 0 : Array.FindIndex(entries, entry => entry.Name == name);
        if (index < 0 || index >= entries.Length) return null;
        return type.IsAssignableFrom(owner.Types.Find(entries[index].Type) ?? type) ? LoadAt(index) : null;
    }

    EngineObject? LoadAt(int index)
    {
        if (loadedAssets[index].Exists()) return loadedAssets[index];
        // The bundle is closed, or the asset is part of a reference cycle.
        if (closed || isLoading[index]) return null;
        var entry = entries[index];
        loadedAssets[index] = null;
        isLoading[index] = true;
        try
        {
            var input = new AssetInput(owner.App, entry.Name, owner, data, dataStart + entry.Offset, entry.Length);
            loadedAssets[index] = owner.Types.Read(entry.Type, input);
            var more = input.Problems.Count > 1 ? $" (and {input.Problems.Count - 1} more)" : "";
            if (input.Problems.Count > 0) owner.App.Log.Warning($"{Describe(entry)}: {input.Problems[0].Text}{more}");
        }
        catch (Exception e)
        {
            owner.App.Log.Error($"{Describe(entry)} can't be read: {e.Message}");
        }
        finally
        {
            isLoading[index] = false;
        }
        return loadedAssets[index];
    }

    string Describe(in BundleEntry entry) => $"Asset '{entry.Name}' of bundle '{Id}'";
}
