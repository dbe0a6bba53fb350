namespace Vorn.Engine;

/// <summary>What comes out of a bundle or is made while running, and is shared by those who use it.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Data, not decoration: other assets and paths are found by it.</summary>
    public string Name { get; set; } = "";

    /// <summary>What the graphics device keeps for it; the device makes it when it first draws the asset.</summary>
    internal IDisposable? DeviceCopy { get; set; }

    /// <summary>Frees it at once.</summary>
    public void Destroy()
    {
        if (Gone) return;
        Gone = true;
        DeviceCopy?.Dispose();
        DeviceCopy = null;
        OnDestroyed();
    }

    protected virtual void OnDestroyed() { }
}
