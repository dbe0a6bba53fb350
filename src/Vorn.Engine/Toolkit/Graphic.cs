using System.Numerics;

namespace Vorn.Engine;

/// <summary>Base class of everything drawn on a canvas. It rebuilds its 2D geometry when marked dirty.</summary>
public abstract class Graphic : Component
{
    Color color = Color.White;
    Material? material;
    Stencil? stencil;
    MaskedMaterial? masked, closing;
    Rect builtArea;
    int builtStamp;
    bool dirty = true;

    [Saved]
    public Color Color { get => color; set => Change(ref color, value); }

    /// <summary>Null uses the default tinted, alpha-blended material.</summary>
    [Saved]
    public Material? Material
    {
        get => material;
        set
        {
            if (material == value) return;
            material = value;
            UpdateMaskedMaterials();
            MarkMaterialDirty();
        }
    }

    /// <summary>Stored only; the toolkit does not dispatch touches.</summary>
    [Saved] public bool BlocksTouches { get; set; }

    /// <summary>Null for white.</summary>
    public virtual Texture? MainTexture => null;

    /// <summary>The material actually drawn with: <see cref="Material"/>, or its stencil copy when masked.</summary>
    public virtual Material? MaterialForRendering => masked?.Copy ?? material;

    /// <summary>Raised when the geometry is marked dirty.</summary>
    public event Action? VerticesChanged;

    /// <summary>For a mask, the material that clears its stencil bit after the masked content is drawn.</summary>
    internal Material? ClosingMaterial => closing?.Copy;

    internal Geometry Geometry { get; } = new();

    /// <summary>Local-space bounds of the geometry; null while it is empty.</summary>
    internal Rect? Bounds { get; private set; }

    CanvasBatcher? Batcher => Object?.Transform.Rect?.Batcher;

    /// <summary>Schedules a rebuild of the geometry before the next draw.</summary>
    public virtual void MarkVerticesDirty()
    {
        if (!dirty)
        {
            dirty = true;
            Batcher?.MarkDirty();
        }
        VerticesChanged?.Invoke();
    }

    /// <summary>Call when the material or texture has changed.</summary>
    public virtual void MarkMaterialDirty() => Batcher?.MarkDirty();

    protected internal override void OnAttached() => Transform.MakeRect();

    /// <remarks>Overrides of this and of <see cref="OnDisabled"/> must call the base method.</remarks>
    protected internal override void OnEnabled() => Canvases.MarkOrderDirty(Transform);

    protected internal override void OnDisabled()
    {
        Batcher?.MarkOrderDirty();
        SetStencil(null);
    }

    /// <summary>Fills the cleared geometry, in local space.</summary>
    protected abstract void Populate(Geometry into);

    /// <summary>Sets a field, marking the geometry dirty if the value changed.</summary>
    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkVerticesDirty();
    }

    /// <summary>Rebuilds dirty geometry. A graphic far off screen stays dirty until it comes closer.</summary>
    internal void Build(Rect nearScreen)
    {
        if (!dirty && builtStamp == Transform.Version) return;
        var area = Transform.Rect!.Area;
        builtStamp = Transform.Version;
        if (area != builtArea)
        {
            builtArea = area;
            if (!dirty) MarkVerticesDirty();
        }
        if (!dirty || !area.Transformed(Transform.LocalToWorld).Overlaps(nearScreen)) return;
        dirty = false;
        Geometry.Clear();
        try
        {
            Populate(Geometry);
            for (var i = 0; i < Object.Components.Count; i++)
            {
                if (Object.Components[i] is MeshModifier { Running: true } modifier) modifier.Modify(Geometry);
            }
        }
        catch (Exception e)
        {
            App.Log.Exception(e);
            Geometry.Clear();
        }
        Bounds = Geometry.FindBounds();
    }

    /// <summary>Sets the stencil state of a mask or a masked graphic; null for neither.</summary>
    internal void SetStencil(Stencil? value)
    {
        if (stencil == value) return;
        stencil = value;
        UpdateMaskedMaterials();
    }

    void UpdateMaskedMaterials()
    {
        var (old, oldClosing) = (masked, closing);
        masked = closing = null;
        if (stencil is { } used)
        {
            var copies = App.Canvases.MaskedMaterials;
            masked = copies.Acquire(material, used);
            if (used.Closing is { } end) closing = copies.Acquire(material, end);
        }
        // Release last, so that a copy that is still needed is not destroyed and recreated.
        old?.Release();
        oldClosing?.Release();
    }
}
