/*
 * Chooses how a glTF file becomes assets, by its kind and then by whether a node has a skin.
 * Skinned models are handed to GltfFigure; the other two paths are here. EmitMesh flattens the
 * scene into one mesh, while EmitTemplate keeps the nodes as JSON that refers to separately baked
 * meshes, materials and clips. Those references work only if the ids match the names passed to
 * Bake and EmitJson, so both sides use the same string.
 */
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Imports glTF files: "x.mesh.gltf" as one mesh, a file with a skin as an actor's skeleton, parts and clips, and any other
/// file as a template.
/// </summary>
sealed class GltfCompiler : ISourceCompiler
{
    static readonly string[] ModelKinds = ["gltf", "glb"], MeshKinds = ["mesh.gltf", "mesh.glb"];

    // Listing "bin" keeps the buffer file of a broken model from being reported as well.
    public IReadOnlyList<string> Kinds => [.. ModelKinds, .. MeshKinds, "bin"];

    public void Compile(SourceSet sources)
    {
        foreach (var kind in MeshKinds) sources.ForEach(kind, source => EmitMesh(sources, GltfFile.Read(source, sources)));
        foreach (var kind in ModelKinds)
        {
            sources.ForEach(kind, source =>
            {
                var file = GltfFile.Read(source, sources);
                // One skinned node is enough to make the whole file a figure.
                if (file.Nodes.Any(static node => node.Skin != null)) new GltfFigure(sources, file).Emit();
                else EmitTemplate(sources, file);
            });
        }
    }

    /// <summary>
    /// Merges primitives by material, so three primitives with two materials become two submeshes.
    /// The result has no nodes, so each node's world matrix is passed along with its geometry.
    /// </summary>
    static void EmitMesh(SourceSet sources, GltfFile file)
    {
        var primitives = file.Nodes.SelectMany(static node => GltfMesh.Primitives(node).Select(primitive => (node, primitive)));
        if (!primitives.Any()) throw new SourceException("The scene has no triangles.");
        sources.Bake($"{file.Source.Id}.mesh", file.Inputs, () => MeshBuilder.Write(
            primitives.GroupBy(static item => item.primitive.Material).Select(static items =>
            {
                var submesh = new MeshBuilder();
                foreach (var (node, primitive) in items) submesh.Append(GltfMesh.Read(primitive), Mirror.Of(node.WorldMatrix));
                return submesh;
            })));
    }

    static void EmitTemplate(SourceSet sources, GltfFile file)
    {
        var id = file.Source.Id;
        var materials = new GltfMaterials(sources, file, $"{id}/texture", isFigure: false);
        // Nodes can share a mesh. If two nodes use mesh 2, "mesh_2" is baked once and both
        // renderers refer to it.
        var baked = new HashSet<string>();
        var root = file.ToTemplate(AddRenderer);
        // This adds a component to the root, so it must run before the JSON is emitted.
        AddAnimation(sources, file, root);
        sources.EmitJson($"{id}.template.json", file.Source, root);

        void AddRenderer(SharpGLTF.Schema2.Node node, JsonObject json)
        {
            var primitives = GltfMesh.Primitives(node).ToList();
            if (primitives.Count == 0) return;
            var meshId = $"{id}/mesh_{node.Mesh.LogicalIndex}";
            // The query is lazy, so the geometry of a mesh that was already baked isn't read
            // again.
            var submeshes = primitives.Select(static primitive => GltfMesh.Read(primitive));
            if (baked.Add(meshId)) sources.Bake($"{meshId}.mesh", file.Inputs, () => MeshBuilder.Write(submeshes));
            // Material ids follow the order of the primitives, which is also the order of the
            // submeshes.
            var materialIds = primitives.Select(primitive => materials.ForScenery(primitive.Material, $"{id}/material"));
            json[nameof(MeshRenderer)] = AssetJson.MeshRenderer(meshId, materialIds);
        }
    }

    /// <summary>
    /// Bakes each animation as a looping clip. A single clip is played directly by an
    /// AnimationPlayer; two or more get a controller and an Animator. Without animations the root
    /// stays as it is.
    /// </summary>
    static void AddAnimation(SourceSet sources, GltfFile file, JsonObject root)
    {
        var states = file.Animations.Keys.ToList();
        foreach (var state in states)
        {
            sources.Bake($"{ClipId(state)}.clip", file.Inputs, () => GltfClip.Write(file, file.Animations[state], loop: true));
        }
        if (states.Count == 1) root[nameof(AnimationPlayer)] = new JsonObject { ["clip"] = ClipId(states[0]) };
        if (states.Count < 2) return;
        var controllerId = $"{file.Source.Id}/animator";
        sources.EmitJson($"{controllerId}.controller.json", file.Source, AssetJson.Controller(states, states[0], ClipId));
        root[nameof(Animator)] = new JsonObject { ["controller"] = controllerId };

        // Used for baking as well as for references, so that the two can't drift apart.
        string ClipId(string state) => $"{file.Source.Id}/clip_{state}";
    }
}
