using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Named values that every shader can read, regardless of the material.</summary>
public sealed class ShaderGlobals
{
    readonly Dictionary<string, (Matrix4x4 Value, Texture? Texture)> values = [];
    readonly HashSet<string> keywords = [];

    /// <summary>Incremented on every change, so that the device knows when to upload the values again.</summary>
    internal int Version { get; private set; } = 1;

    public float GetFloat(string name) => GetVector(name).X;

    public void SetFloat(string name, float value) => SetVector(name, new Vector4(value, 0, 0, 0));

    public void SetColor(string name, Color value) => SetVector(name, value.ToVector());

    public Vector4 GetVector(string name) => GetMatrix(name).X;

    public void SetVector(string name, Vector4 value)
    {
        var matrix = default(Matrix4x4);
        matrix.X = value;
        SetMatrix(name, matrix);
    }

    public Matrix4x4 GetMatrix(string name) => values.GetValueOrDefault(name).Value;

    public void SetMatrix(string name, in Matrix4x4 value) => Set(name).Value = value;

    public Texture? GetTexture(string name) => values.GetValueOrDefault(name).Texture;

    public void SetTexture(string name, Texture? texture) => Set(name).Texture = texture;

    /// <summary>Enables a keyword in every shader that declares it, whatever the material says.</summary>
    public void SetKeyword(string keyword, bool on)
    {
        if (on) keywords.Add(keyword);
        else keywords.Remove(keyword);
    }

    /// <summary>Returns one bit per keyword of the shader that is enabled globally.</summary>
    internal int KeywordsOf(Shader shader)
    {
        var bits = 0;
        for (var i = 0; keywords.Count > 0 && i < shader.Keywords.Count; i++)
        {
            if (keywords.Contains(shader.Keywords[i])) bits |= 1 << i;
        }
        return bits;
    }

    ref (Matrix4x4 Value, Texture? Texture) Set(string name)
    {
        Version++;
        return ref CollectionsMarshal.GetValueRefOrAddDefault(values, name, out _);
    }
}
