namespace Vorn.Engine;

public enum LightmapMode
{
    Plain,

    /// <summary>Shaders also get each slot's direction texture.</summary>
    Directional,
}

/// <summary>One slot of baked lighting, which renderers select with <see cref="Renderer.LightmapIndex"/>.</summary>
public readonly record struct Lightmap(Texture? Color, Texture? Direction = null);
