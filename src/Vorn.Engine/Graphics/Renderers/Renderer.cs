using System.Numerics;

namespace Vorn.Engine;

/// <summary>A component that the cameras cull by its bounds and then ask for its draws.</summary>
public abstract class Renderer : Component
{
    /// <summary>Ends the name of each copy in <see cref="Materials"/>.</summary>
    public const string InstanceSuffix = " (Instance)";

    Material?[] materials = [];
    bool ownMaterials;
    int visibleUntilFrame = -1;

    private protected Renderer() { }

    /// <summary>The materials, possibly shared with other renderers. Assign the array again to replace an element.</summary>
    [Saved]
    public Material?[] SharedMaterials
    {
        get => materials;
        set
        {
            materials = value;
            ownMaterials = false;
        }
    }

    /// <summary>This renderer's own copies of the materials, created on first access.</summary>
    public Material?[] Materials
    {
        get
        {
            if (!ownMaterials) SharedMaterials = Array.ConvertAll(materials, Instantiate);
            ownMaterials = true;
            return materials;
        }
    }

    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set => SharedMaterials = [value, .. materials.Skip(1)];
    }

    public Material? Material => materials.Length > 0 ? Materials[0] : null;

    /// <summary>Transparent draws with a higher value are drawn on top.</summary>
    [Saved] public int SortingOrder { get; set; }

    /// <summary>The slot in <see cref="RenderPipeline.Lightmaps"/>; -1 or a missing slot reads as white.</summary>
    [Saved] public int LightmapIndex { get; set; } = -1;

    /// <summary>Maps the mesh's second UV set into the lightmap: scale (x, y) and offset (z, w).</summary>
    [Saved] public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    // The next four settings are stored only; rendering ignores them.
    [Saved] public bool CastsShadow { get; set; } = true;
    [Saved] public bool ReceivesShadow { get; set; } = true;
    [Saved] public bool UsesProbes { get; set; }
    [Saved] public bool WritesMotion { get; set; }

    /// <summary>The axis-aligned bounds in world space.</summary>
    public abstract (Vector3 Min, Vector3 Max) Bounds { get; }

    /// <summary>True if the bounds were in view of any camera, previews included, in this frame or the previous one.</summary>
    public bool IsVisible => App.Clock.Frame <= visibleUntilFrame;

    /// <summary>The index in the <see cref="RenderQueue"/> while enabled.</summary>
    internal int QueueIndex { get; set; }

    /// <summary>False while there is nothing to draw; <see cref="Bounds"/> is then not read.</summary>
    internal virtual bool HasContent => true;

    /// <summary>True while there is nothing to draw because the mesh is still loading.</summary>
    internal virtual bool IsLoading => false;

    /// <summary>Adds the draws for one camera. Called once for each camera that has the bounds in view.</summary>
    internal abstract void Submit(DrawList draws);

    internal void MarkVisible(int frame) => visibleUntilFrame = frame + 1;

    protected internal override void OnEnabled() => App.RenderPipeline.Queue.Add(this);

    protected internal override void OnDisabled() => App.RenderPipeline.Queue.Remove(this);

    static Material? Instantiate(Material? shared)
    {
        if (shared == null) return null;
        var name = shared.Name.EndsWith(InstanceSuffix, StringComparison.Ordinal) ? shared.Name : shared.Name + InstanceSuffix;
        return new Material(shared) { Name = name };
    }
}
