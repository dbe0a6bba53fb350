using System.Numerics;

namespace Vorn.Engine;

/// <summary>A shader with values for its properties. Setting one that the shader does not have does nothing.</summary>
public sealed class Material : Asset
{
    public const string MainTextureName = "_MainTex";

    readonly Dictionary<string, Vector4> values = [];
    readonly Dictionary<string, Texture?> textures = [];
    readonly HashSet<string> keywords = [];

    public Material(Shader shader)
    {
        Shader = shader;
        Name = shader.Name;
    }

    public Material(Material original)
    {
        Shader = original.Shader;
        Name = original.Name;
        values = new(original.values);
        textures = new(original.textures);
        keywords = new(original.keywords);
    }

    public Shader Shader { get; }

    public Texture? MainTexture
    {
        get => GetTexture(MainTextureName);
        set => SetTexture(MainTextureName, value);
    }

    /// <summary>Changes with every value, so that the device knows when to take them anew.</summary>
    internal int Stamp { get; private set; }

    internal IReadOnlyCollection<string> Keywords => keywords;

    public bool Has(string property) => Shader.Properties.ContainsKey(property);

    public float GetFloat(string property) => GetVector(property).X;

    public void SetFloat(string property, float value) => SetVector(property, new Vector4(value, 0, 0, 0));

    public Color GetColor(string property)
    {
        var v = GetVector(property);
        return new Color(v.X, v.Y, v.Z, v.W);
    }

    public void SetColor(string property, Color value) => SetVector(property, value.ToVector());

    public Vector4 GetVector(string property) =>
        values.TryGetValue(property, out var own) ? own : Shader.Properties.GetValueOrDefault(property).Value;

    public void SetVector(string property, Vector4 value)
    {
        if (!Has(property)) return;
        values[property] = value;
        Stamp++;
    }

    public Texture? GetTexture(string property) => textures.GetValueOrDefault(property);

    public void SetTexture(string property, Texture? texture)
    {
        if (!Has(property)) return;
        textures[property] = texture;
        Stamp++;
    }

    /// <summary>Scale (x, y) and offset (z, w) that a texture's coordinates get.</summary>
    public Vector4 GetPlacing(string texture) => values.GetValueOrDefault(texture, new Vector4(1, 1, 0, 0));

    public void SetPlacing(string texture, Vector2 scale, Vector2 offset) =>
        SetVector(texture, new Vector4(scale.X, scale.Y, offset.X, offset.Y));

    public void SetKeyword(string keyword, bool on)
    {
        if (on ? keywords.Add(keyword) : keywords.Remove(keyword)) Stamp++;
    }
}
