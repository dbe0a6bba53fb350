using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// One lightmap of a scene, projected from above. Red is the light that reaches the ground. The other channels carry the ground
/// map, which saves a texture read in every pixel: green is the depth of the grass, blue the distance to the shore.
/// </summary>
sealed class LightmapTile(int slot, Rect area)
{
    /// <summary>In metres; a multiple of the chunk size.</summary>
    public const int Size = 32;

    const int TexelsPerMetre = 16;

    // The shaders decode blue with the same range.
    const float ShoreRange = 4;

    // The tile overlaps its neighbours, so that filtering shows no seams.
    readonly Rect covered = area.Grown(0.25f);

    public Rect Area => area;

    /// <summary>For a mesh whose uv2 spans <paramref name="part"/>.</summary>
    public LightmapUse UseFor(Rect part)
    {
        var (scale, offset) = (part.Size / covered.Size, (part.Min - covered.Min) / covered.Size);
        return new LightmapUse(slot, new Vector4(scale.X, scale.Y, offset.X, offset.Y));
    }

    public ImageData Bake(Terrain terrain, IEnumerable<PlacedModel> models, Vector3 toLight)
    {
        var shadows = new ShadowBaker(covered, TexelsPerMetre, toLight);
        shadows.Cast(models);
        // The grass varies slowly; the shader adds the fine detail.
        var grass = new ScalarField(covered.Grown(0.75f), cellsPerMetre: 5);
        grass.Update(covered.Grown(0.75f), (point, _) => terrain.Grass(point));
        return ProceduralImage.Paint((int)(covered.Width * TexelsPerMetre), uv =>
        {
            var point = covered.At(uv);
            var (occlusion, growth) = (shadows.Occlusion[point], grass[point]);
            return new Color(
                1 - (0.75f * shadows.Shadow[point]) - (0.4f * occlusion),
                growth + (0.35f * occlusion * Math.Min(2 * growth, 1)),
                0.5f + (terrain.ShoreDistance(point) / ShoreRange),
                1);
        });
    }
}
