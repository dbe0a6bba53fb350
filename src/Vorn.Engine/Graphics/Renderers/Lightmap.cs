namespace Vorn.Engine;

/// <summary>One slot of baked lighting, which renderers select with <see cref="Renderer.LightmapIndex"/>.</summary>
public readonly record struct Lightmap(Texture? Color, Texture? Direction = null);
