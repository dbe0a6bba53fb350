using System.Numerics;
using SharpGLTF.Transforms;
using SkiaSharp;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class GltfTests : IDisposable
{
    readonly PackWorkspace workspace = new();
    readonly GltfModel model = new();
    BundleLoader? loader;

    public void Dispose()
    {
        loader?.Dispose();
        workspace.Dispose();
    }

    /// <summary>Packs and opens all bundles, and returns their first assets by id.</summary>
    Func<string, EngineObject> Pack()
    {
        Assert.Empty(workspace.Pack().Problems);
        loader = new BundleLoader(workspace.Output);
        var bundles = workspace.Files().Keys.ToDictionary(file => file, loader.Open);
        return id => bundles[$"{id}.bndl"].LoadAll()[0];
    }

    static void AssertMirrored(Vector3 gltf, Vector3 ours) =>
        Assert.True(Vector3.Distance(gltf with { X = -gltf.X }, ours) < 0.005f, $"{gltf} became {ours}");

    static byte[] Png()
    {
        using var bitmap = new SKBitmap(4, 2);
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    [Theory]
    [InlineData(2)]
    [InlineData(-2)]
    public void Mesh_is_flattened_and_keeps_its_look(float scaleX)
    {
        var node = model.Scene.CreateNode();
        node.LocalTransform = new AffineTransform(new Vector3(scaleX, 1, 1), Quaternion.Identity, new Vector3(5, 0, 1));
        var grey = model.AddMaterial("grey", new Vector4(0.216f, 0, 1, 1));
        foreach (var material in new[] { grey, null, grey }) model.AddTriangle(node, material);
        model.Save(workspace, "wedge.mesh.glb");

        var mesh = (Mesh)Pack()("wedge");
        Assert.Equal([6, 3], mesh.Submeshes.Select(triangles => triangles.Length));
        var corners = mesh.Submeshes[0][..3].Select(index => mesh.Vertices[index]).ToArray();
        Assert.True(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Z > 0);
        Assert.All(mesh.Normals, normal => AssertMirrored(Vector3.UnitZ, normal));
        AssertMirrored(new Vector3(5 + (2 * scaleX), 0, 1), mesh.Vertices[1]);
        Assert.Equal((Vector2.One, new Color32(127, 0, 255)), (mesh.Uv[1], mesh.Colors[1]));
    }

    [Theory]
    [InlineData("scene/mill.gltf")]
    [InlineData("scene/mill.glb")]
    public void Scene_becomes_a_template_with_materials_and_a_looping_clip(string path)
    {
        var hub = model.Scene.CreateNode("hub.001");
        var (blade, twin) = (hub.CreateNode("blade"), hub.CreateNode("blade"));
        blade.LocalMatrix = Matrix4x4.CreateFromYawPitchRoll(1, 0.5f, 0.2f) * Matrix4x4.CreateTranslation(1, 2, 3);
        model.AddTriangle(blade, model.AddMaterial("wood", Vector4.One, Png()));
        model.AddTriangle(blade, model.AddMaterial("scene/stone", Vector4.One));
        twin.Mesh = blade.Mesh;
        var turn = model.Root.CreateAnimation();
        turn.CreateRotationChannel(hub, Turn(Vector3.UnitZ));
        model.Save(workspace, path);
        workspace.Write("scene/stone.material.json", """{ "shader": "Diffuse" }""");

        var mill = ((SceneObject)Pack()("scene/mill")).Copy();
        var renderers = mill.GetAll<MeshRenderer>();
        Assert.Equal(["blade", "blade_2"], renderers.Select(renderer => renderer.Object.Name));
        Assert.Same(renderers[0].Mesh, renderers[1].Mesh);
        Assert.Equal(4, renderers[0].SharedMaterials[0]!.GetTexture("_MainTex")!.Width);
        Assert.Equal("stone", renderers[0].SharedMaterials[1]!.Name);
        var animator = mill.Add<Animator>();
        animator.Controller = new AnimatorController([new AnimatorState("turn", mill.Get<AnimationPlayer>()!.Clip)]);
        animator.Update(1.25f);
        var corner = GltfModel.Corners[2];
        AssertMirrored(
            Vector3.Transform(corner, blade.GetWorldMatrix(turn, 0.25f)),
            renderers[0].Transform.ToWorldPoint(renderers[0].Mesh!.Vertices[2]));
    }

    [Fact]
    public void Skinned_figure_deforms_as_in_the_file_and_serves_an_entity()
    {
        // As exporters write it: a scaled and turned armature, joints out of order, and a bind pose other than the rest pose.
        var armature = model.Scene.CreateNode("Armature");
        armature.LocalMatrix = Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateRotationX(MathF.PI / 2);
        var hips = armature.CreateNode("hips");
        var tail = hips.CreateNode("tail");
        tail.LocalMatrix = Matrix4x4.CreateTranslation(1, 2, 0);
        (SharpGLTF.Schema2.Node Node, Matrix4x4 Bind)[] joints =
            [(tail, Matrix4x4.CreateTranslation(-2, -1, 1)), (hips, Matrix4x4.CreateRotationY(0.3f))];
        var body = model.Scene.CreateNode("fur");
        float[] hipWeights = [0.1f, 0.5f, 0.9f];
        model.SetWeights(model.AddTriangle(body), hipWeights);
        body.Skin = model.Root.CreateSkin();
        body.Skin.BindJoints(joints);
        var bell = tail.CreateNode("bell1");
        model.AddTriangle(bell);
        model.Root.CreateAnimation("Armature|idle").CreateRotationChannel(hips, Turn(Vector3.UnitX));
        var wag = model.Root.CreateAnimation("wag");
        wag.CreateRotationChannel(tail, Turn(Vector3.UnitY));
        wag.CreateTranslationChannel(hips, new Dictionary<float, Vector3> { [0] = Vector3.Zero, [1] = Vector3.One });
        model.Save(workspace, "models/wolf.glb");
        workspace.Write("shader/character.shader", "pass\nfragment\n  void main() { result = tint; }");
        workspace.Write("wolf.entity", "entity 7 model wolf\n  parts wolf_fur0 wolf_bell1\n  fun wag");

        var load = Pack();
        var wolf = ((SceneObject)load("actor/go/bone_wolf")).Copy();
        var (skeleton, animator) = (wolf.Get<Skeleton>()!, wolf.Get<Animator>()!);
        animator.Controller = (AnimatorController)load("actor/animator/atrl_charactor_wolf");
        var loops = animator.Controller.States.Select(state => (state.Name, state.Clip!.Loop));
        Assert.Equal([("idle", true), ("wag", false)], loops);
        Assert.Equal("hips", skeleton.Bones[0].Object.Name);
        animator.Play("wag");
        animator.Update(0.4f);
        foreach (var (i, corner) in GltfModel.Corners.Index())
        {
            var byJoint = Array.ConvertAll(
                joints, joint => Vector3.Transform(corner, joint.Bind * joint.Node.GetWorldMatrix(wag, 0.4f)));
            AssertMirrored(Vector3.Lerp(byJoint[0], byJoint[1], hipWeights[i]), Skin("wolf_fur0", i));
            AssertMirrored(Vector3.Transform(corner, bell.GetWorldMatrix(wag, 0.4f)), Skin("wolf_bell1", i));
        }

        Vector3 Skin(string part, int vertex)
        {
            var mesh = (Mesh)load($"actor/mesh/{((PartAsset)load($"actor/part/part_{part}")).meshName}");
            var weight = mesh.Weights[vertex];
            return (Moved(weight.Bone0) * weight.Weights.X) + (Moved(weight.Bone1) * weight.Weights.Y);

            Vector3 Moved(int bone) =>
                Vector3.Transform(mesh.Vertices[vertex], skeleton.BindPoses[bone] * skeleton.Bones[bone].LocalToWorld);
        }
    }

    [Fact]
    public void Buffer_file_is_an_input_of_its_model()
    {
        model.AddTriangle(model.Scene.CreateNode());
        model.Save(workspace, "a/stone.gltf");
        Assert.Empty(workspace.Pack().Problems);
        var buffer = File.ReadAllBytes(Path.Combine(workspace.Sources, "a/stone.bin"));
        BitConverter.GetBytes(0.5f).CopyTo(buffer, buffer.Length - sizeof(float));
        workspace.Write("a/stone.bin", buffer);
        Assert.Equal(1, workspace.Pack().Packed);

        workspace.Delete("a/stone.bin");
        workspace.Write("b/junk.glb", "no model");
        var problems = workspace.Pack().Problems;
        Assert.Equal(["a/stone.gltf", "b/junk.glb"], problems.Select(problem => problem.Path));
        Assert.Contains("There is no file 'stone.bin'.", problems[0].Text);
    }

    /// <summary>A turn of two radians in one second: too wide for two linear keys.</summary>
    static Dictionary<float, Quaternion> Turn(Vector3 axis) =>
        new() { [0] = Quaternion.Identity, [1] = Quaternion.CreateFromAxisAngle(axis, 2) };
}
