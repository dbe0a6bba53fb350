using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Generates the template scene/go/NAME, whose children each draw one generated mesh.</summary>
/// <param name="inputs">The sources that the meshes depend on.</param>
sealed class MeshTemplate(SourceSet sources, string name, IReadOnlyList<Source> inputs)
{
    readonly JsonArray children = [];

    public void AddChild(string part, string material, int sortingOrder, Func<MeshBuilder> build)
    {
        var mesh = $"scene/mesh/{name}_{part}";
        sources.Bake($"{mesh}.mesh", inputs, () => MeshBuilder.Write(build()));
        children.Add(new JsonObject
        {
            ["name"] = part,
            [nameof(MeshRenderer)] = AssetJson.MeshRenderer(mesh, [material], sortingOrder),
        });
    }

    public void Emit() =>
        sources.EmitJson($"scene/go/{name}.template.json", inputs[0], new JsonObject { ["children"] = children });
}
