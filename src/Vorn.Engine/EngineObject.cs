using System.Diagnostics.CodeAnalysis;

namespace Vorn.Engine;

/// <summary>What can be destroyed while others still hold it: scene objects, components and assets.</summary>
public abstract class EngineObject
{
    internal bool Gone { get; set; }
}

public static class Existence
{
    /// <summary>False for null and for what was destroyed. What is destroyed at the frame's end exists until then.</summary>
    public static bool Exists([NotNullWhen(true)] this EngineObject? thing) => thing is { Gone: false };
}
