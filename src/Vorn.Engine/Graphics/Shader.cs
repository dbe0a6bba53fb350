using System.Numerics;

namespace Vorn.Engine;

public enum ShaderPropertyKind
{
    Float,
    Color,
    Vector,
    Texture,
}

public readonly record struct ShaderProperty(ShaderPropertyKind Kind, Vector4 Value);

/// <summary>Program text with the properties that materials set and the passes that it is drawn in.</summary>
public sealed class Shader : Asset
{
    public required IReadOnlyDictionary<string, ShaderProperty> Properties { get; init; }
}
