using System.Numerics;
using System.Text.Json.Nodes;

namespace Vorn.Packing;

readonly record struct PlacedTube(FigureTube Tube, Matrix4x4 Transform);

/// <summary>A part of a figure, or a prop: tubes that become one mesh with one material.</summary>
sealed record Model(string Name, Statement Statement, Painting? Painting, IReadOnlyList<PlacedTube> Tubes)
{
    const string Shader = "shader/character";

    public Source Source => Statement.Source;

    public string MeshId => ActorAssets.MeshId(Name);

    public string MaterialId => ActorAssets.MaterialId(Name);

    /// <summary>Adds the mesh and the material.</summary>
    /// <param name="inputs">The sources that the tubes were read from.</param>
    public void Emit(SourceSet sources, IReadOnlyList<Source> inputs)
    {
        sources.Bake($"{MeshId}.mesh", Painting == null ? inputs : [.. inputs, Painting.Source], BuildMesh);
        var material = new JsonObject { ["shader"] = Shader };
        if (Painting != null) material["_MainTex"] = Painting.Source.Id;
        sources.EmitJson($"{MaterialId}.material.json", Source, material);
    }

    byte[] BuildMesh()
    {
        var mesh = new MeshBuilder();
        foreach (var (tube, transform) in Tubes) mesh.Append(tube.Build(), transform);
        return MeshBuilder.Write(mesh);
    }
}
