using System.Numerics;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The soft wash on the ground that replaces a figure's shadow.</summary>
static class InkBlot
{
    public const string ObjectName = "shadow";

    const int Sides = 20;
    const float Height = 0.04f;

    // Over flat scenery such as paving, and under the effects.
    const int SortingOrder = SceneryCompiler.FlatCardOrder + 1;

    // Radius and opacity from the centre outwards: darker at the rim, like dried watercolour.
    static readonly Vector2[] Profile = [new(0, 0.3f), new(0.6f, 0.22f), new(0.88f, 0.24f), new(1.05f, 0)];

    /// <summary>
    /// Returns the blot's node for a bone template. The game loads that template without dependencies, so the mesh and the
    /// material go into the template's own bundle.
    /// </summary>
    public static JsonObject Emit(SourceSet sources, Source origin, string templateId, Vector2 radius)
    {
        var folder = templateId + ContentTree.BundleExt;
        var color = sources.Palette.Find("ink:porcelain:.3") ?? Color.Black;
        sources.Emit($"{folder}/blot.mesh", origin, () => MeshBuilder.Write(BuildMesh(radius, color)));
        sources.EmitJson($"{folder}/blot.material.json", origin, new JsonObject { ["shader"] = "Transparent" });
        return new JsonObject
        {
            ["name"] = ObjectName,
            ["MeshRenderer"] =
                AssetJson.MeshRenderer($"{templateId}#blot.mesh", [$"{templateId}#blot.material.json"], SortingOrder),
        };
    }

    static MeshBuilder BuildMesh(Vector2 radius, Color color)
    {
        var mesh = new MeshBuilder();
        mesh.AddGrid(Sides, Profile.Length - 1, (column, row) =>
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * column / Sides);
            var offset = new Vector2(sin, cos) * radius * Profile[row].X * (0.92f + (0.16f * Noise.Hash(column % Sides, 0)));
            return new ShapeVertex(new Vector3(offset.X, Height, offset.Y), color.WithAlpha(Profile[row].Y));
        });
        return mesh;
    }
}
