namespace Vorn.Engine;

/// <summary>Lights the scene along its object's forward axis. Only the most recently enabled light is used.</summary>
public sealed class DirectionalLight : Component
{
    [Saved] public Color Color { get; set; } = Color.White;
    [Saved] public float Intensity { get; set; } = 1;

    /// <summary>Stored only; rendering ignores it.</summary>
    [Saved] public float BounceIntensity { get; set; } = 1;

    /// <summary>Objects on other layers receive only ambient light.</summary>
    [Saved] public Layers Layers { get; set; } = Layers.All;

    protected internal override void OnEnabled() => App.RenderPipeline.Lights.Add(this);

    protected internal override void OnDisabled() => App.RenderPipeline.Lights.Remove(this);
}
