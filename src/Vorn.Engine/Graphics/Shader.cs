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

    /// <summary>Why it can't be used, with the line; null while it is sound.</summary>
    public string? Problem { get; internal set; }

    /// <summary>Outline: takes the names of the properties and passes over the rest.</summary>
    public static Shader Parse(string text, string name)
    {
        var lines = text.Split('\n').SkipWhile(static line => !line.StartsWith("properties", StringComparison.Ordinal)).Skip(1);
        var words = lines.TakeWhile(static line => line.StartsWith(' ')).Select(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        var properties = words.ToDictionary(static line => line[0], static line => new ShaderProperty(Enum.Parse<ShaderPropertyKind>(line[1], true), Vector4.One));
        return new Shader { Name = name, Properties = properties };
    }
}
