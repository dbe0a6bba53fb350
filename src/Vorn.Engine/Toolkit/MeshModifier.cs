namespace Vorn.Engine;

/// <summary>Changes the geometry of the graphics on its object each time that they have built it.</summary>
public abstract class MeshModifier : Component
{
    /// <summary>Has the graphics built anew, and with that modified.</summary>
    public void MarkVerticesDirty()
    {
        for (var i = 0; i < Object.Components.Count; i++) (Object.Components[i] as Graphic)?.MarkVerticesDirty();
    }

    protected internal override void OnEnabled() => MarkVerticesDirty();

    protected internal override void OnDisabled() => MarkVerticesDirty();

    protected internal abstract void Modify(Geometry geometry);
}
