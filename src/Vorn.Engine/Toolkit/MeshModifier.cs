namespace Vorn.Engine;

/// <summary>Post-processes the geometry of the graphics on its object after each rebuild.</summary>
public abstract class MeshModifier : Component
{
    /// <summary>Makes the graphics on this object rebuild, which applies the modifier again.</summary>
    public void MarkVerticesDirty()
    {
        for (var i = 0; i < Object.Components.Count; i++) (Object.Components[i] as Graphic)?.MarkVerticesDirty();
    }

    protected internal override void OnEnabled() => MarkVerticesDirty();

    protected internal override void OnDisabled() => MarkVerticesDirty();

    protected internal abstract void Modify(Geometry geometry);
}
