using System.Numerics;

namespace Vorn.Engine;

public enum ShaderPropertyKind
{
    Float,
    Color,
    Vector,
    Texture,
}

/// <param name="Value">The default value; for a texture, the fallback colour used while none is assigned.</param>
public readonly record struct ShaderProperty(ShaderPropertyKind Kind, Vector4 Value);

/// <summary>
/// Shader source with its material properties and passes. The file format is described in Shaders/README.md.
/// </summary>
public sealed class Shader : Asset
{
    readonly Dictionary<string, PropertySlot> slots = [];
    bool reported;

    public required IReadOnlyDictionary<string, ShaderProperty> Properties
    {
        get;
        init
        {
            field = value;
            Layout = new LayoutEntry[value.Count];
            foreach (var (name, property) in value)
            {
                var slot = new PropertySlot(slots.Count, property.Kind == ShaderPropertyKind.Texture ? TextureCount++ : -1);
                Layout[slot.Value] = new LayoutEntry(name, property, slot.Texture);
                slots.Add(name, slot);
            }
            MainTexture = Find(Material.MainTextureName)?.Texture ?? -1;
            FixedState = new RenderStateSlots(this);
        }
    }

    /// <summary>The keywords that materials can enable, which the source tests with #ifdef.</summary>
    public IReadOnlyList<string> Keywords { get; init; } = [];

    /// <summary>The parse or compile error, with its line number; null if there is none.</summary>
    public string? Problem { get; internal set; }

    public bool Supported => Problem == null;

    /// <summary>The values that the shader reads from <see cref="RenderPipeline.Globals"/>.</summary>
    internal Dictionary<string, GlobalKind> Globals { get; init; } = [];

    /// <summary>The included GLSL files, which precede the code of every stage.</summary>
    internal IReadOnlyList<ShaderInclude> Includes { get; init; } = [];

    /// <summary>Sorted by ascending level of detail.</summary>
    internal IReadOnlyList<ShaderVariant> Variants { get; init; } = [];

    /// <summary>The properties in slot order.</summary>
    internal LayoutEntry[] Layout { get; private init; } = [];

    internal int TextureCount { get; private set; }

    /// <summary>The main texture's index among the textures; -1 if there is none.</summary>
    internal int MainTexture { get; private init; }

    internal RenderStateSlots FixedState { get; private init; }

    /// <summary>On a syntax error, returns a shader that draws magenta and has <see cref="Problem"/> set.</summary>
    /// <param name="name">Used unless the source declares a name.</param>
    public static Shader Parse(string text, string name) => ShaderParser.Parse(text, name);

    internal PropertySlot? Find(string property) => slots.TryGetValue(property, out var slot) ? slot : null;

    /// <summary>Returns the passes of the highest allowed variant, or of the lowest variant if none is allowed.</summary>
    internal ShaderPass[] PassesFor(int maximumDetail)
    {
        var best = Variants.Count > 0 ? Variants[0].Passes : [];
        for (var i = 1; i < Variants.Count && Variants[i].Detail <= maximumDetail; i++) best = Variants[i].Passes;
        return best;
    }

    /// <summary>Returns <see cref="Problem"/> only once, so that it is logged only once.</summary>
    internal string? TakeProblem()
    {
        if (Problem == null || reported) return null;
        reported = true;
        return Problem;
    }
}

/// <summary>A property's indices in <see cref="MaterialValues"/>.</summary>
/// <param name="Texture">The index among the textures; -1 if the property is not a texture.</param>
readonly record struct PropertySlot(int Value, int Texture);

readonly record struct LayoutEntry(string Name, ShaderProperty Property, int Texture);

readonly record struct ShaderInclude(string Name, string Text);

enum GlobalKind
{
    Value,
    Float,
    Matrix,
    Texture,
}

/// <param name="Detail">The minimum level of detail for this variant, 100 to 500.</param>
sealed record ShaderVariant(int Detail, ShaderPass[] Passes);
