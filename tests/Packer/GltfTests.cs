/*
 * Builds glTF models in memory, saves them among a workspace's sources, packs them and compares
 * the opened assets with what the glTF data describes. A test normally fills the model, saves it,
 * calls Pack and loads assets by id through the function it returns. Tests that expect problems or
 * a second run call workspace.Pack directly, since Pack insists on a run without problems.
 * Expected positions come from SharpGLTF's own node matrices and are compared with x negated,
 * because the packed assets use mirrored axes.
 */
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
    /// <summary>
    /// Stays null in tests that do not call Pack, hence the conditional call in Dispose.
    /// </summary>
    BundleLoader? loader;

    public GltfTests()
    {
        workspace.Write("shader/character.shader", "like Diffuse");
        // The scenery test reads these properties and this keyword back from the packed materials,
        // so they must be declared here.
        workspace.Write("shader/model.shader", "like Diffuse\nproperties\n  _Cull float\n  _Cutoff float\nkeywords CUT_OUT");
        workspace.Write("shader/model_blended.shader", "like Transparent\nproperties\n  _Cull float");
    }

    public void Dispose()
    {
        // The loader goes first because it works on bundles in the workspace's output folder.
        loader?.Dispose();
        workspace.Dispose();
    }

    /// <summary>Packs and opens all bundles, and returns their first assets by id.</summary>
    Func<string, EngineObject> Pack()
    {
        Assert.Empty(workspace.Pack().Problems);
        loader = new BundleLoader(workspace.Output);
        // Opens the bundles before any asset is loaded, so an asset can refer to another bundle
        // whatever the order in which a test asks for them.
        var bundles = workspace.Files().Keys.ToDictionary(file => file, loader.Open);
        return id => bundles[$"{id}.bndl"].LoadAll()[0];
    }

    /// <summary>
    /// Negates x of the glTF value, which turns its right-handed axes into the left-handed ones of
    /// the packed assets. The tolerance leaves room for animation curves that are resampled into
    /// linear keys.
    /// </summary>
    static void AssertMirrored(Vector3 gltf, Vector3 ours) =>
        Assert.True(Vector3.Distance(gltf with { X = -gltf.X }, ours) < 0.005f, $"{gltf} became {ours}");

    /// <summary>A transparent image with one red pixel.</summary>
    static byte[] Png()
    {
        using var bitmap = new SKBitmap(4, 2);
        bitmap.SetPixel(0, 0, SKColors.Red);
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
        // Grey is used twice, so its two triangles must share the first submesh with 6 indices,
        // while the triangle without a material gets its own with 3.
        foreach (var material in new[] { grey, null, grey }) model.AddTriangle(node, material);
        model.Save(workspace, "wedge.mesh.glb");

        var mesh = (Mesh)Pack()("wedge");
        Assert.Equal([6, 3], mesh.Submeshes.Select(triangles => triangles.Length));
        var corners = mesh.Submeshes[0][..3].Select(index => mesh.Vertices[index]).ToArray();
        // The triangle must face the same way for both scales. With scale 2 the corners land at x
        // = -7, -9, -7, where the file's order would give a negative z, so the order has to be
        // reversed. With -2 they land at -3, -1, -3, and the file's order is already right: the
        // two mirrorings cancel out.
        Assert.True(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Z > 0);
        Assert.All(mesh.Normals, normal => AssertMirrored(Vector3.UnitZ, normal));
        AssertMirrored(new Vector3(5 + (2 * scaleX), 0, 1), mesh.Vertices[1]);
        // The second corner has the UV 1 0 in the file; v runs the other way in the packed mesh,
        // so it becomes 1 1. The base colour is linear in glTF, and 0.216 gamma-encoded is about
        // half, hence 127, while 0 and 1 keep their values.
        Assert.Equal((Vector2.One, new Color32(127, 0, 255)), (mesh.Uv[1], mesh.Colors[1]));
    }

    [Theory]
    [InlineData("scene/mill.gltf")]
    [InlineData("scene/mill.glb")]
    public void Scene_becomes_a_template_with_materials_and_a_looping_clip(string path)
    {
        var hub = model.Scene.CreateNode("hub.001");
        // Two nodes of the same name: the second must be renamed to blade_2, or a path to it would
        // be ambiguous.
        var (blade, twin) = (hub.CreateNode("blade"), hub.CreateNode("blade"));
        blade.LocalMatrix = Matrix4x4.CreateFromYawPitchRoll(1, 0.5f, 0.2f) * Matrix4x4.CreateTranslation(1, 2, 3);
        model.AddTriangle(blade, model.AddMaterial("wood", Vector4.One, Png()));
        // The name is the path of a material source, written below, so the packer must use that
        // material instead of making one from the glTF colour.
        model.AddTriangle(blade, model.AddMaterial("scene/stone", Vector4.One));
        twin.Mesh = blade.Mesh;
        var turn = model.Root.CreateAnimation();
        // The keys lie at 2 s and 3 s, to show that the empty time before the first key is cut
        // off.
        turn.CreateRotationChannel(hub, Turn(Vector3.UnitZ, start: 2));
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
            Vector3.Transform(corner, blade.GetWorldMatrix(turn, 2.25f)),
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
        // The weights are those of joint 1, the hips; the tail, joint 0, gets the rest.
        model.SetWeights(model.AddTriangle(body), hipWeights);
        body.Skin = model.Root.CreateSkin();
        body.Skin.BindJoints(joints);
        var bell = tail.CreateNode("bell1");
        // The bell has no skin and just hangs from the tail, so as a part of the figure it must be
        // bound to that bone.
        model.AddTriangle(bell);
        // The prefix up to the bar must be dropped, since the state is expected as "idle".
        model.Root.CreateAnimation("Armature|idle").CreateRotationChannel(hips, Turn(Vector3.UnitX));
        var wag = model.Root.CreateAnimation("wag");
        wag.CreateRotationChannel(tail, Turn(Vector3.UnitY));
        wag.CreateTranslationChannel(hips, new Dictionary<float, Vector3> { [0] = Vector3.Zero, [1] = Vector3.One });
        model.Save(workspace, "models/wolf.glb");
        workspace.Write("wolf.entity", "entity 7 model wolf\n  parts wolf_fur0 wolf_bell1\n  fun wag");

        var load = Pack();
        var wolf = ((SceneObject)load("actor/go/bone_wolf")).Copy();
        var (skeleton, animator) = (wolf.Get<Skeleton>()!, wolf.Get<Animator>()!);
        animator.Controller = (AnimatorController)load("actor/animator/atrl_charactor_wolf");
        var loops = animator.Controller.States.Select(state => (state.Name, state.Clip!.Loop));
        // The idle clip loops, while wag, which the entity lists under "fun", plays once.
        Assert.Equal([("idle", true), ("wag", false)], loops);
        // The skin lists the tail first, but the skeleton must put the parent first, so bone
        // indices differ from the file's joint indices.
        Assert.Equal("hips", skeleton.Bones[0].Object.Name);
        animator.Play("wag");
        animator.Update(0.4f);
        foreach (var (i, corner) in GltfModel.Corners.Index())
        {
            // Works out the skinning independently of the packer: the bind matrix takes the corner
            // into the joint's space, and the joint's world matrix at 0.4 s takes it out again.
            // The two results are then blended by the hips' weight.
            var byJoint = Array.ConvertAll(
                joints, joint => Vector3.Transform(corner, joint.Bind * joint.Node.GetWorldMatrix(wag, 0.4f)));
            AssertMirrored(Vector3.Lerp(byJoint[0], byJoint[1], hipWeights[i]), Skin("wolf_fur0", i));
            AssertMirrored(Vector3.Transform(corner, bell.GetWorldMatrix(wag, 0.4f)), Skin("wolf_bell1", i));
        }

        Vector3 Skin(string part, int vertex)
        {
            var mesh = (Mesh)load($"actor/mesh/{((PartAsset)load($"actor/part/part_{part}")).meshName}");
            var weight = mesh.Weights[vertex];
            // Two influences are enough, because SetWeights leaves the other two at zero.
            return (Moved(weight.Bone0) * weight.Weights.X) + (Moved(weight.Bone1) * weight.Weights.Y);

            Vector3 Moved(int bone) =>
                Vector3.Transform(mesh.Vertices[vertex], skeleton.BindPoses[bone] * skeleton.Bones[bone].LocalToWorld);
        }
    }

    /// <summary>The game merges parts whose textures have the same name, and a missing texture goes with any.</summary>
    [Fact]
    public void Plain_part_of_a_figure_is_not_merged_with_a_painted_one()
    {
        var body = model.Scene.CreateNode("body");
        var coat = model.AddMaterial("coat", Vector4.One, Png());
        // Three primitives of one mesh become three parts, even though the first and the last look
        // alike. The zero weights bind them wholly to joint 0, the hips.
        foreach (var material in new[] { null, coat, null }) model.SetWeights(model.AddTriangle(body, material), 0, 0, 0);
        body.Skin = model.Root.CreateSkin();
        var hips = model.Scene.CreateNode("hips");
        body.Skin.BindJoints(hips, hips.CreateNode("tail"));
        model.Root.CreateAnimation("idle").CreateRotationChannel(hips, Turn(Vector3.UnitX));
        model.Save(workspace, "wolf.glb");

        var load = Pack();
        string[] parts = ["wolf_body0", "wolf_body_2_0", "wolf_body_3_0"];
        var textures = Array.ConvertAll(parts, part => (Texture2D)((Material)load($"actor/mat/{part}")).MainTexture!);
        // The plain parts share a texture name, so they can be merged with each other. They get a
        // texture of a single clear pixel instead of none, as a missing one would let them merge
        // with the painted part.
        Assert.Equal(textures[0].Name, textures[2].Name);
        Assert.NotEqual(textures[0].Name, textures[1].Name);
        Assert.Equal([0, 0, 0, 0], textures[0].Pixels);
        // The figure shader paints the texture over white, which must not show through.
        Assert.All(textures[1].Pixels.Chunk(4), static pixel => Assert.Equal(255, pixel[3]));
    }

    [Fact]
    public void Scenery_keeps_the_sides_and_the_transparency_of_its_materials()
    {
        var node = model.Scene.CreateNode();
        // The leaf's texture reads the second UV set, a quarter of the first. The packed mesh has
        // to carry that set for the leaf's corners: its second corner, .25 0 in the file, is
        // expected at .25 1 below.
        var (leaf, glass) = (model.AddMaterial("leaf", Vector4.One, Png(), uvSet: 1), model.AddMaterial("glass", Vector4.One));
        leaf.Alpha = SharpGLTF.Schema2.AlphaMode.MASK;
        leaf.AlphaCutoff = 0.25f;
        leaf.DoubleSided = true;

        glass.Alpha = SharpGLTF.Schema2.AlphaMode.BLEND;
        foreach (var material in new[] { leaf, glass, null }) model.AddTriangle(node, material);
        model.Save(workspace, "tree.glb");

        var renderer = ((SceneObject)Pack()("tree")).Copy().GetAll<MeshRenderer>()[0];
        // The triangle without a material still gets one, with the same shader as the leaf;
        // blending alone leads to the other shader.
        Assert.Equal(["model", "model_blended", "model"], renderer.SharedMaterials.Select(material => material!.Shader.Name));
        Assert.Equal([2, 0, 0], renderer.SharedMaterials.Select(material => material!.GetFloat("_Cull")));
        Assert.Equal([true, false, false], renderer.SharedMaterials.Select(material => material!.GetKeyword("CUT_OUT")));
        Assert.Equal(0.25f, renderer.SharedMaterials[0]!.GetFloat("_Cutoff"));
        Assert.Equal(new Vector2(0.25f, 1), renderer.Mesh!.Uv[1]);
        // The clear pixels around the leaf are red too, or filtering would give it a dark fringe.
        var pixels = ((Texture2D)renderer.SharedMaterials[0]!.MainTexture!).Pixels.Chunk(4);
        Assert.All(pixels, static pixel => Assert.Equal([255, 0, 0], pixel[..3]));
    }

    [Theory]
    [InlineData("KHR_draco_mesh_compression", "", "Export the model without compression.")]
    [InlineData("EXT_meshopt_compression", """ "buffers": [{ "byteLength": 8 }], """, "Export the model without compression.")]
    [InlineData("XYZ_splats", "", "Export the model without it.")]
    public void Unsupported_extension_is_named(string extension, string buffers, string advice)
    {
        workspace.Write("stone.gltf", $$"""
            {
              "asset": { "version": "2.0" }, {{buffers}}
              "extensionsUsed": ["{{extension}}"], "extensionsRequired": ["{{extension}}"]
            }
            """);
        // A single problem is expected although the buffer in the second case has no data to read,
        // so the extension must be checked before the buffers are resolved.
        var problem = Assert.Single(workspace.Pack().Problems);
        Assert.Equal($"The glTF extension {extension} is not supported. {advice}", problem.Text);
    }

    [Fact]
    public void Buffer_file_is_an_input_of_its_model()
    {
        model.AddTriangle(model.Scene.CreateNode());
        model.Save(workspace, "a/stone.gltf");
        Assert.Empty(workspace.Pack().Problems);
        var buffer = File.ReadAllBytes(Path.Combine(workspace.Sources, "a/stone.bin"));
        // Overwrites the last number in the buffer and leaves the .gltf file as it is. The second
        // run packs the model again only if the .bin counts as one of its inputs.
        BitConverter.GetBytes(0.5f).CopyTo(buffer, buffer.Length - sizeof(float));
        workspace.Write("a/stone.bin", buffer);
        Assert.Equal(1, workspace.Pack().Packed);

        workspace.Delete("a/stone.bin");
        workspace.Write("b/junk.glb", "no model");
        var problems = workspace.Pack().Problems;
        // The missing buffer is reported under the model that needs it, and one broken model does
        // not keep the next from being checked.
        Assert.Equal(["a/stone.gltf", "b/junk.glb"], problems.Select(problem => problem.Path));
        Assert.Contains("There is no file 'stone.bin'.", problems[0].Text);
    }

    /// <summary>A turn of two radians in one second: too wide for two linear keys.</summary>
    static Dictionary<float, Quaternion> Turn(Vector3 axis, float start = 0) =>
        new() { [start] = Quaternion.Identity, [start + 1] = Quaternion.CreateFromAxisAngle(axis, 2) };
}
