using System.Numerics;

namespace Vorn.Engine;

public enum ShaderPropertyKind
{
    Float,
    Color,
    Vector,
    Texture,
}

/// <param name="Value">What a new material starts with; for a texture, the colour that is seen while there is none.</param>
public readonly record struct ShaderProperty(ShaderPropertyKind Kind, Vector4 Value);

/// <summary>
/// Program text with the properties that materials set and the passes that it is drawn in. How it is written stands in
/// Shaders/README.md.
/// </summary>
public sealed class Shader : Asset
{
    readonly Dictionary<string, PropertyPlace> places = [];
    bool reported;

    public required IReadOnlyDictionary<string, ShaderProperty> Properties
    {
        get;
        init
        {
            field = value;
            Layout = new PlacedProperty[value.Count];
            foreach (var (name, property) in value)
            {
                var place = new PropertyPlace(places.Count, property.Kind == ShaderPropertyKind.Texture ? TextureCount++ : -1);
                Layout[place.Value] = new PlacedProperty(name, property, place.Texture);
                places.Add(name, place);
            }
            MainTexture = Find(Material.MainTextureName)?.Texture ?? -1;
            FixedState = new FixedStatePlaces(this);
        }
    }

    /// <summary>Switches that its program text asks for with #ifdef.</summary>
    public IReadOnlyList<string> Keywords { get; init; } = [];

    /// <summary>Why it can't be used, with the line; null while it is sound.</summary>
    public string? Problem { get; internal set; }

    public bool Supported => Problem == null;

    /// <summary>What it reads from <see cref="Renderer.Globals"/>.</summary>
    internal Dictionary<string, GlobalKind> Globals { get; init; } = [];

    /// <summary>From the cheapest to the richest.</summary>
    internal IReadOnlyList<ShaderVariant> Variants { get; init; } = [];

    /// <summary>Its properties in the order of their values.</summary>
    internal PlacedProperty[] Layout { get; private init; } = [];

    internal int TextureCount { get; private set; }

    /// <summary>The place of the main texture among the textures; -1 for none.</summary>
    internal int MainTexture { get; private init; }

    internal FixedStatePlaces FixedState { get; private init; }

    /// <summary>A broken text gives a shader that draws magenta and states its <see cref="Problem"/>.</summary>
    /// <param name="name">Counts unless the text states another one.</param>
    public static Shader Parse(string text, string name) => ShaderParser.Parse(text, name);

    internal PropertyPlace? Find(string property) => places.TryGetValue(property, out var place) ? place : null;

    /// <summary>The passes of the richest variant that is allowed, or of the cheapest when none is.</summary>
    internal ShaderPass[] PassesFor(int maximumDetail)
    {
        var best = Variants.Count > 0 ? Variants[0].Passes : [];
        for (var i = 1; i < Variants.Count && Variants[i].Detail <= maximumDetail; i++) best = Variants[i].Passes;
        return best;
    }

    /// <summary>Its problem, once.</summary>
    internal string? TakeProblem()
    {
        if (Problem == null || reported) return null;
        reported = true;
        return Problem;
    }
}

/// <summary>Where a property's value lies among those of a material.</summary>
/// <param name="Texture">Its place among the textures; -1 for other kinds.</param>
readonly record struct PropertyPlace(int Value, int Texture);

readonly record struct PlacedProperty(string Name, ShaderProperty Property, int Texture);

enum GlobalKind
{
    Value,
    Float,
    Matrix,
    Texture,
}

/// <param name="Detail">The level of detail from which on it is used, 100 to 500.</param>
sealed record ShaderVariant(int Detail, ShaderPass[] Passes);
