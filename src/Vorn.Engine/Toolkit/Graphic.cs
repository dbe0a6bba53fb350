using System.Numerics;

namespace Vorn.Engine;

/// <summary>What a canvas shows: a node of the 2D toolkit that builds flat geometry whenever it has changed.</summary>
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

    /// <summary>Null for plain, tinted and blended.</summary>
    [Saved]
    public Material? Material
    {
        get => material;
        set
        {
            if (material == value) return;
            material = value;
            TakeMasked();
            MarkMaterialDirty();
        }
    }

    /// <summary>Stored for those who ask; the toolkit itself dispatches no touches.</summary>
    [Saved] public bool BlocksTouches { get; set; }

    /// <summary>Null for white.</summary>
    public virtual Texture? MainTexture => null;

    /// <summary>What is drawn with: the material, or below a mask a copy of it that the mask cuts off.</summary>
    public virtual Material? MaterialForRendering => masked?.Copy ?? material;

    /// <summary>Its geometry is out of date.</summary>
    public event Action? VerticesChanged;

    /// <summary>Clears what the graphic opened as a mask; drawn after all that lies in it.</summary>
    internal Material? ClosingMaterial => closing?.Copy;

    internal Geometry Geometry { get; } = new();

    /// <summary>Of the geometry, in the node's own space; null while there is nothing to see.</summary>
    internal Rect? Bounds { get; private set; }

    CanvasPicture? Picture => Object?.Transform.Rect?.Picture;

    /// <summary>Has the geometry built anew before the next drawing.</summary>
    public virtual void MarkVerticesDirty()
    {
        if (!dirty)
        {
            dirty = true;
            Picture?.Change();
        }
        VerticesChanged?.Invoke();
    }

    /// <summary>Call it when another material or texture is to be drawn with.</summary>
    public virtual void MarkMaterialDirty() => Picture?.Change();

    protected internal override void OnAttached() => Transform.MakeRect();

    /// <remarks>Overriders call the base, or it isn't shown; so with <see cref="OnDisabled"/>.</remarks>
    protected internal override void OnEnabled() => Canvases.Rearrange(Transform);

    protected internal override void OnDisabled()
    {
        Picture?.Rearrange();
        SetStencil(null);
    }

    /// <summary>Fills the empty geometry, in the node's own space.</summary>
    protected abstract void Populate(Geometry into);

    /// <summary>Sets a field that the geometry depends on.</summary>
    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkVerticesDirty();
    }

    /// <summary>Brings the geometry up to date. What lies far from the screen waits until it comes nearer.</summary>
    internal void Build(Rect nearScreen)
    {
        if (!dirty && builtStamp == Transform.Stamp) return;
        var area = Transform.Rect!.Area;
        builtStamp = Transform.Stamp;
        if (area != builtArea)
        {
            builtArea = area;
            if (!dirty) MarkVerticesDirty();
        }
        if (!dirty || !area.Placed(Transform.ToWorld).Overlaps(nearScreen)) return;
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

    /// <summary>Says how masks cut it off, or that it is a mask itself; null for not at all.</summary>
    internal void SetStencil(Stencil? value)
    {
        if (stencil == value) return;
        stencil = value;
        TakeMasked();
    }

    void TakeMasked()
    {
        var (old, oldClosing) = (masked, closing);
        masked = closing = null;
        if (stencil is { } used)
        {
            var copies = App.Canvases.MaskedMaterials;
            masked = copies.Take(material, used);
            if (used.Closing is { } end) closing = copies.Take(material, end);
        }
        // Released last, so that a copy that goes on being used isn't made anew.
        old?.Release();
        oldClosing?.Release();
    }
}
