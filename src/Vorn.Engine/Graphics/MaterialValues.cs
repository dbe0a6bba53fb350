using System.Numerics;

namespace Vorn.Engine;

/// <summary>A material's property values, indexed by the slots that its shader assigns.</summary>
sealed class MaterialValues
{
    static readonly Vector4 DefaultScaleOffset = new(1, 1, 0, 0);

    Vector4[] vectors = [];
    Texture?[] textures = [];

    public MaterialValues(Shader shader) => Reset(shader);

    /// <summary>Creates an empty instance to copy into.</summary>
    public MaterialValues() { }

    public Shader Shader { get; private set; } = null!;

    /// <summary>One vector per property; a texture property's vector holds its UV scale and offset.</summary>
    public ReadOnlySpan<Vector4> Vectors => vectors.AsSpan(0, Shader.Layout.Length);

    public ReadOnlySpan<Texture?> Textures => textures.AsSpan(0, Shader.TextureCount);

    /// <summary>One bit per shader keyword.</summary>
    public int Keywords { get; private set; }

    /// <summary>Incremented on every change, so that the device knows when to upload the values again.</summary>
    public int Version { get; private set; }

    public void Set(int slot, Vector4 value)
    {
        vectors[slot] = value;
        Version++;
    }

    public void SetTexture(int slot, Texture? texture)
    {
        textures[slot] = texture;
        Version++;
    }

    public void SetKeyword(string keyword, bool on)
    {
        for (var i = 0; i < Shader.Keywords.Count; i++)
        {
            if (Shader.Keywords[i] != keyword) continue;
            Keywords = on ? Keywords | (1 << i) : Keywords & ~(1 << i);
            Version++;
        }
    }

    public void CopyFrom(MaterialValues original)
    {
        SetShader(original.Shader);
        original.Vectors.CopyTo(vectors);
        original.Textures.CopyTo(textures);
        Keywords = original.Keywords;
    }

    /// <summary>Resets to the shader's defaults, then copies the properties and keywords whose names match.</summary>
    public void CopyByName(Shader shader, MaterialValues original)
    {
        Reset(shader);
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            var texture = shader.Layout[i].Texture;
            if (original.Shader.Find(shader.Layout[i].Name) is not { } from || from.Texture < 0 != texture < 0) continue;
            vectors[i] = original.vectors[from.Value];
            if (texture >= 0) textures[texture] = original.textures[from.Texture];
        }
        for (var i = 0; i < original.Shader.Keywords.Count; i++)
        {
            if ((original.Keywords & (1 << i)) != 0) SetKeyword(original.Shader.Keywords[i], true);
        }
    }

    void Reset(Shader shader)
    {
        SetShader(shader);
        Array.Clear(textures);
        Keywords = 0;
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            vectors[i] = shader.Layout[i].Texture >= 0 ? DefaultScaleOffset : shader.Layout[i].Property.Value;
        }
    }

    void SetShader(Shader shader)
    {
        Shader = shader;
        if (vectors.Length < shader.Layout.Length) vectors = new Vector4[shader.Layout.Length];
        if (textures.Length < shader.TextureCount) textures = new Texture?[shader.TextureCount];
        Version++;
    }
}
