namespace Vorn.Engine;

/// <summary>Reference-counted cache of the stencil material copies used by masks and masked graphics.</summary>
sealed class MaskedMaterials(App app)
{
    readonly Dictionary<(Material, Stencil), MaskedMaterial> copies = [];
    readonly List<MaskedMaterial> all = [];

    public int Count => all.Count;

    /// <param name="material">Null for the default material.</param>
    public MaskedMaterial Acquire(Material? material, Stencil stencil)
    {
        var key = (material ?? app.RenderPipeline.DefaultMaterial, stencil);
        if (!copies.TryGetValue(key, out var copy))
        {
            copy = new MaskedMaterial(this, key.Item1, stencil);
            copies.Add(key, copy);
            all.Add(copy);
        }
        copy.Users++;
        return copy;
    }

    /// <summary>Called once per frame to propagate changes from the originals to the copies.</summary>
    public void Update()
    {
        foreach (var copy in all) copy.Update();
    }

    public void Remove(MaskedMaterial copy)
    {
        copies.Remove((copy.Original, copy.Stencil));
        all.Remove(copy);
    }
}

/// <summary>
/// A copy of a material with its own stencil state. Values later set on the original propagate to the copy; values set only
/// on the copy are preserved.
/// </summary>
sealed class MaskedMaterial
{
    readonly MaskedMaterials owner;
    readonly string[] properties;
    readonly Material snapshot;
    int stamp;

    public MaskedMaterial(MaskedMaterials owner, Material original, Stencil stencil)
    {
        this.owner = owner;
        Original = original;
        Stencil = stencil;
        stamp = original.Version;
        properties = [.. original.Shader.Properties.Keys.Where(name => !Stencil.Owns(name))];
        snapshot = new Material(original);
        Copy = new Material(original);
        stencil.ApplyTo(Copy);
    }

    public Material Original { get; }
    public Stencil Stencil { get; }
    public Material Copy { get; }
    public int Users { get; set; }

    public void Release()
    {
        if (--Users > 0) return;
        owner.Remove(this);
        Copy.Destroy();
    }

    public void Update()
    {
        if (stamp == Original.Version) return;
        stamp = Original.Version;
        foreach (var name in properties)
        {
            var value = Original.GetVector(name);
            if (!value.Equals(snapshot.GetVector(name)))
            {
                snapshot.SetVector(name, value);
                Copy.SetVector(name, value);
            }
            var texture = Original.GetTexture(name);
            if (texture == snapshot.GetTexture(name)) continue;
            snapshot.SetTexture(name, texture);
            Copy.SetTexture(name, texture);
        }
        foreach (var keyword in Original.Shader.Keywords)
        {
            var on = Original.GetKeyword(keyword);
            if (on == snapshot.GetKeyword(keyword)) continue;
            snapshot.SetKeyword(keyword, on);
            Copy.SetKeyword(keyword, on);
        }
    }
}
