/*
 * Gives access by name to the values that a shader's properties take. Each call looks the name up
 * with Shader.Find, whose slot holds one index for the vectors and another for the textures,
 * negative if the property isn't a texture. Floats and colours are stored as vectors, and each
 * write goes through MaterialValues, which raises the version.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>A shader plus values for its properties. Setting a property that the shader lacks has no effect.</summary>
public sealed class Material : Asset
{
    public const string MainTextureName = "_MainTex";

    public Material(Shader shader)
    {
        Values = new MaterialValues(shader);
        Name = shader.Name;
    }

    /// <summary>
    /// Copies the values into arrays of its own, so later changes don't affect the original; the
    /// shader and textures themselves are shared.
    /// </summary>
    public Material(Material original)
    {
        Values = new MaterialValues();
        Values.CopyFrom(original.Values);
        Name = original.Name;
    }

    public Shader Shader => Values.Shader;

    public Texture? MainTexture
    {
        get => GetTexture(MainTextureName);
        set => SetTexture(MainTextureName, value);
    }

    internal MaterialValues Values { get; }

    internal int Version => Values.Version;

    public bool Has(string property) => Shader.Find(property) != null;

    public float GetFloat(string property) => GetVector(property).X;

    /// <summary>
    /// Zeroes Y, Z and W, so using it on a colour or vector property loses those components.
    /// </summary>
    public void SetFloat(string property, float value) => SetVector(property, new Vector4(value, 0, 0, 0));

    public Color GetColor(string property) => Color.FromVector(GetVector(property));

    public void SetColor(string property, Color value) => SetVector(property, value.ToVector());

    /// <summary>
    /// Zero if the shader lacks the property.
    /// </summary>
    public Vector4 GetVector(string property) => Shader.Find(property) is { } slot ? Values.Vectors[slot.Value] : default;

    public void SetVector(string property, Vector4 value)
    {
        if (Shader.Find(property) is { } slot) Values.Set(slot.Value, value);
    }

    public Texture? GetTexture(string property) =>
        Shader.Find(property) is { Texture: >= 0 } slot ? Values.Textures[slot.Texture] : null;

    public void SetTexture(string property, Texture? texture)
    {
        if (Shader.Find(property) is { Texture: >= 0 } slot) Values.SetTexture(slot.Texture, texture);
    }

    /// <summary>Sets a texture's UV scale and offset, which are stored as the vector (scale, offset) of its name.</summary>
    public void SetTextureScaleOffset(string texture, Vector2 scale, Vector2 offset) =>
        SetVector(texture, new Vector4(scale.X, scale.Y, offset.X, offset.Y));

    public bool GetKeyword(string keyword)
    {
        for (var i = 0; i < Shader.Keywords.Count; i++)
        {
            // A keyword's index is its bit: the one at index 2 has the mask 4, so it is on when
            // Keywords is 5 (binary 101).
            if (Shader.Keywords[i] == keyword) return (Values.Keywords & (1 << i)) != 0;
        }
        return false;
    }

    public void SetKeyword(string keyword, bool on) => Values.SetKeyword(keyword, on);
}
