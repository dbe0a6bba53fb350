/*
 * Turns layout sources into scenes and their baked assets. Compile first parses them all into
 * Layouts, where later compilers find them, then bakes lightmaps, emits ground chunks and checks
 * named assets for each layout in turn.
 */
using Vorn.Engine.Platform;

namespace Vorn.Packing;

/// <summary>Parses the scene layouts and generates their ground, water, scattered cards and lightmaps.</summary>
sealed class SceneCompiler(SceneryCompiler scenery) : ISourceCompiler
{
    readonly SkiaImageCodec codec = new();

    public IReadOnlyList<string> Kinds => [SceneLayout.Kind];

    public bool NeedsEarlierResults => true;

    /// <summary>The layouts without errors, for the compilers that run later.</summary>
    public List<SceneLayout> Layouts { get; } = [];

    public void Compile(SourceSet sources)
    {
        sources.ForEach(SceneLayout.Kind, source => Layouts.Add(new SceneLayout(source, sources.Palette, scenery)));
        // Paint takes nothing from a layout, so one texture serves all scenes and the first layout
        // merely stands as its input.
        if (Layouts.Count > 0) sources.Bake(WashTexture.Path, [Layouts[0].Source], () => codec.EncodePng(WashTexture.Paint()));
        foreach (var layout in Layouts)
        {
            foreach (var (slot, id) in layout.Lightmaps.Index())
            {
                // The part after '#' becomes a file inside the bundle's folder:
                // "x_lightmap#slot_0.png" turns into "x_lightmap", the extension, then
                // "/slot_0.png".
                var path = id.Replace("#", $"{ContentTree.BundleExt}/");
                sources.Bake(path, layout.Inputs, () => codec.EncodePng(layout.BakeLightmap(slot)));
            }
            foreach (var chunk in layout.Chunks) chunk.Emit(sources, layout.Inputs);
            RequireAssets(sources, layout);
        }
    }

    static void RequireAssets(SourceSet sources, SceneLayout layout)
    {
        var features = layout.Terrain.Features;
        foreach (var material in new[] { features.GroundMaterial, features.WaterMaterial })
        {
            sources.Require($"scene/mat/{material}", layout.GroundStatement, $"There is no material '{material}'.");
        }
        // Checks each template once, reporting its first placement. Ground chunks are in Objects
        // too, but pieces merged into them are not.
        foreach (var placed in layout.Objects.DistinctBy(static placed => placed.Template))
        {
            var (folder, kind) = placed.IsEffect ? ("fx/go", "effect") : ("scene/go", "piece or template");
            sources.Require($"{folder}/{placed.Template}", placed.At, $"There is no {kind} '{placed.Template}'.");
        }
    }
}
