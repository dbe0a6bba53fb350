namespace Vorn.Engine;

/// <summary>The copies of materials that masks, and graphics in masks, are drawn with. Equal ones are shared.</summary>
sealed class MaskedMaterials(App app)
{
    readonly Dictionary<(Material, Stencil), MaskedMaterial> copies = [];
    readonly List<MaskedMaterial> all = [];

    public int Count => all.Count;

    /// <param name="material">Null for that of graphics without one.</param>
    public MaskedMaterial Take(Material? material, Stencil stencil)
    {
        var key = (material ?? app.Renderer.DefaultMaterial, stencil);
        if (!copies.TryGetValue(key, out var copy))
        {
            copy = new MaskedMaterial(this, key.Item1, stencil);
            copies.Add(key, copy);
            all.Add(copy);
        }
        copy.Users++;
        return copy;
    }

    /// <summary>Once a frame: the copies take over what has changed in their originals.</summary>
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
/// A copy of a material with stencil values of its own. A value that is later set on the original reaches the copy too; one
/// that is set on the copy alone stays.
/// </summary>
sealed class MaskedMaterial
{
    readonly MaskedMaterials owner;
    readonly string[] properties;
    readonly Material known;
    int stamp;

    public MaskedMaterial(MaskedMaterials owner, Material original, Stencil stencil)
    {
        (this.owner, Original, Stencil, stamp) = (owner, original, stencil, original.Stamp);
        properties = [.. original.Shader.Properties.Keys.Where(name => !Stencil.Owns(name))];
        known = new Material(original);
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
        if (stamp == Original.Stamp) return;
        stamp = Original.Stamp;
        foreach (var name in properties)
        {
            var value = Original.GetVector(name);
            if (!value.Equals(known.GetVector(name)))
            {
                known.SetVector(name, value);
                Copy.SetVector(name, value);
            }
            var texture = Original.GetTexture(name);
            if (texture == known.GetTexture(name)) continue;
            known.SetTexture(name, texture);
            Copy.SetTexture(name, texture);
        }
        foreach (var keyword in Original.Shader.Keywords)
        {
            var on = Original.GetKeyword(keyword);
            if (on == known.GetKeyword(keyword)) continue;
            known.SetKeyword(keyword, on);
            Copy.SetKeyword(keyword, on);
        }
    }
}
