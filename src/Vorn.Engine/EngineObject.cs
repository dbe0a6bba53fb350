using System.Diagnostics.CodeAnalysis;

namespace Vorn.Engine;

/// <summary>Base of scene objects, components and assets, which can be destroyed while still referenced.</summary>
public abstract class EngineObject
{
    internal bool IsDestroyed { get; set; }
}

public static class EngineObjectExtensions
{
    /// <summary>False for null and destroyed objects. An object queued for destruction exists until the frame ends.</summary>
    public static bool Exists([NotNullWhen(true)] this EngineObject? target) => target is { IsDestroyed: false };
}
