namespace Vorn.Engine;

/// <summary>What a canvas shows: a node of the 2D toolkit that builds flat geometry whenever it has changed.</summary>
public abstract class Graphic : Component
{
    Color color = Color.White;
    Material? material;

    [Saved]
    public Color Color
    {
        get => color;
        set
        {
            if (color == value) return;
            color = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>Null for plain, tinted and blended.</summary>
    [Saved]
    public Material? Material
    {
        get => material;
        set
        {
            if (material == value) return;
            material = value;
            MarkMaterialDirty();
        }
    }

    /// <summary>Stored for those who ask; the toolkit itself dispatches no touches.</summary>
    [Saved] public bool BlocksTouches { get; set; }

    /// <summary>Null for white.</summary>
    public virtual Texture? MainTexture => null;

    /// <summary>What is drawn with, after masks and others have had their say.</summary>
    public virtual Material? MaterialForRendering => material;

    /// <summary>Its geometry is out of date.</summary>
    public event Action? VerticesChanged;

    /// <summary>Has the geometry built anew before the next drawing.</summary>
    public virtual void MarkVerticesDirty() => VerticesChanged?.Invoke();

    public virtual void MarkMaterialDirty() { }

    protected internal override void OnAttached() => Transform.MakeRect();

    /// <summary>Fills the empty geometry, in the node's own space.</summary>
    protected abstract void Populate(Geometry into);
}
