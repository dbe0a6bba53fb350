namespace Vorn.Engine;

/// <summary>A shared resource, loaded from a bundle or created at run time.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Not just a label: the game uses it to look up other assets and paths.</summary>
    public string Name { get; set; } = "";

    /// <summary>The GPU-side object, which the graphics device creates when it first draws the asset.</summary>
    internal IDisposable? GpuResource { get; set; }

    /// <summary>Frees the asset immediately.</summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        GpuResource?.Dispose();
        GpuResource = null;
        OnDestroyed();
    }

    protected virtual void OnDestroyed() { }
}
