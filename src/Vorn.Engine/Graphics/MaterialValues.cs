using System.Numerics;

namespace Vorn.Engine;

/// <summary>The values of a shader's properties, in the places that the shader gives them.</summary>
sealed class MaterialValues
{
    static readonly Vector4 Unplaced = new(1, 1, 0, 0);

    Vector4[] numbers = [];
    Texture?[] textures = [];

    public MaterialValues(Shader shader) => Reset(shader);

    /// <summary>Room to copy others into.</summary>
    public MaterialValues() { }

    public Shader Shader { get; private set; } = null!;

    /// <summary>One for each property; of a texture it is the placing.</summary>
    public ReadOnlySpan<Vector4> Numbers => numbers.AsSpan(0, Shader.Layout.Length);

    public ReadOnlySpan<Texture?> Textures => textures.AsSpan(0, Shader.TextureCount);

    /// <summary>A bit for each keyword of the shader.</summary>
    public int Keywords { get; private set; }

    /// <summary>Changes with every value, so that the device knows when to take them anew.</summary>
    public int Stamp { get; private set; }

    public void Set(int place, Vector4 value)
    {
        numbers[place] = value;
        Stamp++;
    }

    public void SetTexture(int place, Texture? texture)
    {
        textures[place] = texture;
        Stamp++;
    }

    public void SetKeyword(string keyword, bool on)
    {
        for (var i = 0; i < Shader.Keywords.Count; i++)
        {
            if (Shader.Keywords[i] != keyword) continue;
            Keywords = on ? Keywords | (1 << i) : Keywords & ~(1 << i);
            Stamp++;
        }
    }

    public void CopyFrom(MaterialValues original)
    {
        TakeShader(original.Shader);
        original.Numbers.CopyTo(numbers);
        original.Textures.CopyTo(textures);
        Keywords = original.Keywords;
    }

    /// <summary>Takes over what has the same name in another shader's material; the rest is as in a new material.</summary>
    public void CopyByName(Shader shader, MaterialValues original)
    {
        Reset(shader);
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            var texture = shader.Layout[i].Texture;
            if (original.Shader.Find(shader.Layout[i].Name) is not { } from || from.Texture < 0 != texture < 0) continue;
            numbers[i] = original.numbers[from.Value];
            if (texture >= 0) textures[texture] = original.textures[from.Texture];
        }
        for (var i = 0; i < original.Shader.Keywords.Count; i++)
        {
            if ((original.Keywords & (1 << i)) != 0) SetKeyword(original.Shader.Keywords[i], true);
        }
    }

    void Reset(Shader shader)
    {
        TakeShader(shader);
        Array.Clear(textures);
        Keywords = 0;
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            numbers[i] = shader.Layout[i].Texture >= 0 ? Unplaced : shader.Layout[i].Property.Value;
        }
    }

    void TakeShader(Shader shader)
    {
        Shader = shader;
        if (numbers.Length < shader.Layout.Length) numbers = new Vector4[shader.Layout.Length];
        if (textures.Length < shader.TextureCount) textures = new Texture?[shader.TextureCount];
        Stamp++;
    }
}
