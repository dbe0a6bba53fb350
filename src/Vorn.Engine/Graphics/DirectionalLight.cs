namespace Vorn.Engine;

/// <summary>Shines along its object's forward axis on the whole world. Of several, the one last switched on counts.</summary>
public sealed class DirectionalLight : Component
{
    [Saved] public Color Color { get; set; } = Color.White;
    [Saved] public float Intensity { get; set; } = 1;

    /// <summary>Stored for those who ask.</summary>
    [Saved] public float BounceIntensity { get; set; } = 1;

    /// <summary>What lies on other layers has the ambient light only.</summary>
    [Saved] public Layers Layers { get; set; } = Layers.All;

    protected internal override void OnEnabled() => App.Renderer.Lights.Add(this);

    protected internal override void OnDisabled() => App.Renderer.Lights.Remove(this);
}
