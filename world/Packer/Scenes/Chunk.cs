using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A square of a scene as one template: its ground, its water, and its small cards merged into two meshes.</summary>
sealed class Chunk(string name, Rect area, Terrain terrain, IReadOnlyList<Card> cards)
{
    // After the flat cards, and before everything else that is transparent.
    const int PlantOrder = SceneryCompiler.FlatCardOrder + 1;

    public string Name => name;

    public Rect Area => area;

    public void Emit(SourceSet sources, IReadOnlyList<Source> inputs)
    {
        var (template, features) = (new MeshTemplate(sources, name, inputs), terrain.Features);
        template.AddChild("ground", $"scene/mat/{features.GroundMaterial}", 0, () => GroundMesh.Ground(terrain, area));
        if (GroundMesh.WetCells(terrain, area).Any())
        {
            template.AddChild("water", $"scene/mat/{features.WaterMaterial}", 0, () => GroundMesh.Water(terrain, area));
        }
        foreach (var group in cards.GroupBy(static card => card.IsFlat))
        {
            var (part, order) = group.Key ? ("litter", SceneryCompiler.FlatCardOrder) : ("plants", PlantOrder);
            var toChunk = Matrix4x4.CreateTranslation(-area.Center.AtHeight(0));
            var local = group.Select(card => card.Transformed(toChunk));
            template.AddChild(part, SceneryCompiler.CardMaterial, order, () => CardMesh.Build(local));
        }
        template.Emit();
    }
}
