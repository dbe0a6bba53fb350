/*
 * Checks which meshes a frame draws, in what order and with what material values, lights and
 * shader. Each test fills the studio's world and then reads a frame back, either as recorded draws
 * through Draw or as a line of mesh names through Order. Names identify a mesh through its main
 * texture. Many tests change the scene and draw again, so they also cover how the queue follows
 * changes between frames.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class MeshQueueTests : IDisposable
{
    readonly Studio studio = new();

    public void Dispose() => studio.Dispose();

    [Fact]
    public void Opaque_meshes_come_from_front_to_back_then_transparent_ones_by_order_and_from_back_to_front()
    {
        studio.Add("glass near", 2, ShaderLibrary.Transparent);
        studio.Add("glass far", 9, ShaderLibrary.Transparent);
        studio.Add("glass below", 1, ShaderLibrary.Transparent).SortingOrder = -1;
        studio.Add("glass on top", 8, ShaderLibrary.Transparent).SortingOrder = 3;
        studio.Add("far", 7);
        // The sorting order matters for transparent meshes only: with 5 this one is still drawn
        // first, because it is the nearest opaque mesh.
        studio.Add("near", 1).SortingOrder = 5;
        studio.Add("middle", 3);
        Assert.Equal("near middle far glass below glass far glass near glass on top", studio.Order());
    }

    [Fact]
    public void What_no_camera_can_see_is_not_drawn()
    {
        var shown = studio.Add("a", 5);
        var (behind, off) = (studio.Add("behind", -5), studio.Add("off", 5));
        off.Enabled = false;
        studio.Add("beyond", 2000);
        // The mesh is moved after it was added in view, so culling has to use its current
        // position.
        studio.Add("hidden by moving", 5).Transform.Position = new Vector3(0, -500, 5);
        studio.Add("without mesh", 5).Mesh = null;
        studio.Add("without material", 5).SharedMaterials = [null];
        Assert.Equal("a", studio.Order());

        // Its middle is outside, its edge isn't.
        shown.Transform.Position = new Vector3(0, 3.3f, 5);
        Assert.Equal("a", studio.Order());
        // Three changes are tested at once: the visible mesh leaves the view, one from behind the
        // camera enters it and a disabled one is turned on.
        shown.Transform.Position = new Vector3(0, 4, 5);
        behind.Transform.Position = new Vector3(0, 0, 5);
        off.Enabled = true;
        Assert.Equal("behind off", studio.Order());
        behind.Object.Destroy();
        off.Object.Active = false;
        studio.Stage.Step();
        Assert.Equal("", studio.Order());
    }

    [Fact]
    public void Meshes_for_one_frame_keep_the_values_that_their_material_had()
    {
        var warning = studio.MakeMaterial("warning");
        var other = studio.World.Create("other").Add<Camera>();
        void Show(float fill, Camera? camera = null)
        {
            // The offset ends up in the third component of the _MainTex vector, where the
            // assertion reads it. The same number also sets the depth, so smaller values are drawn
            // first.
            warning.SetPlacing("_MainTex", Vector2.One, new Vector2(fill, 0));
            studio.Renderer.Draw(studio.Triangle, Matrix4x4.CreateTranslation(0, 0, 5 + fill), warning, camera: camera);
        }

        // Without a camera the mesh is drawn by both; with one, by that camera only. That makes
        // two draws for each camera.
        Show(0.25f);
        Show(0.5f, other);
        Show(0.75f, studio.Camera);
        studio.Renderer.Draw(studio.Triangle, Matrix4x4.CreateTranslation(0, 0, 9), warning, Layers.Map);
        // Changed after the meshes were queued but before they are drawn. Had the queue kept only
        // a reference to the material, all draws would show 0.
        warning.SetPlacing("_MainTex", Vector2.One, Vector2.Zero);
        // Neither camera sees the map layer now, so the mesh at distance 9 is missing from the
        // result.
        studio.Camera.Layers = other.Layers = Layers.Default;
        Assert.Equal(
            ["camera 0.25", "camera 0.75", "other 0.25", "other 0.5"],
            studio.Draw().Select(draw => $"{draw.Camera!.Object.Name} {draw.GetVector("_MainTex").Z}"));
        // Queued meshes last for a single frame and have to be submitted again for the next.
        Assert.Empty(studio.Draw());
    }

    [Fact]
    public void A_renderer_makes_materials_of_its_own_when_they_are_asked_for()
    {
        var (first, second) = (studio.Add("a", 5), studio.Add("b", 5));
        var shared = second.SharedMaterial = first.SharedMaterial!;
        shared.Name = "stone";
        // Reading Material makes a copy and puts it in the place of the shared one, so even
        // reading it changes SharedMaterial. Later reads return the same copy.
        var own = first.Material!;
        Assert.Equal("stone (Instance)", own.Name);
        Assert.Same(own, first.Material);
        Assert.Same(own, first.SharedMaterial);
        Assert.Same(shared, second.SharedMaterial);

        own.SetColor("_Color", new Color(1, 0, 0));
        Assert.Equal(Color.White, shared.GetColor("_Color"));
        second.SharedMaterials = [own, shared];
        // The second renderer copies both, since the first material belongs to another renderer.
        // The name gets its suffix only once, even on a copy of a copy.
        Assert.Equal(["stone (Instance)", "stone (Instance)"], second.Materials.Select(material => material!.Name));
        Assert.NotSame(own, second.Material);
    }

    [Fact]
    public void The_light_reaches_its_layers_only()
    {
        studio.Add("actor", 1).Object.Layer = Layers.Actor;
        studio.Add("ground", 2);
        Assert.Equal([false, false], studio.Draw().Select(draw => draw.Lit));
        var light = studio.World.Create("light").Add<DirectionalLight>();
        light.Layers = Layers.Actor;
        Assert.Equal([true, false], studio.Draw().Select(draw => draw.Lit));
        // Of several, the last one counts for as long as it is on.
        var second = studio.World.Create("second").Add<DirectionalLight>();
        // The second light keeps its default layers, which include both meshes, and replaces the
        // first light instead of adding to it.
        Assert.Equal([true, true], studio.Draw().Select(draw => draw.Lit));
        second.Enabled = false;
        Assert.Equal([true, false], studio.Draw().Select(draw => draw.Lit));
        light.Enabled = false;
        Assert.Equal([false, false], studio.Draw().Select(draw => draw.Lit));
    }

    [Fact]
    public void A_camera_may_draw_all_with_one_shader_and_the_values_that_it_knows()
    {
        var silhouette = Shader.Parse("""
            properties
              _Weight   float    4
              _MainTex  texture
              _Color    color    0 0 0 0
            pass
            fragment
              void main() { result = _Color; }
            """, "silhouette");
        studio.Add("a", 5).SharedMaterial!.SetColor("_Color", new Color(1, 0, 0));
        studio.Camera.Replacement = silhouette;
        var draw = Assert.Single(studio.Draw());
        Assert.Same(silhouette, draw.Shader);
        // The mesh's material has no weight, so the shader's default of 4 applies. It has a
        // colour, which wins over the default of 0 0 0 0.
        Assert.Equal((4, new Vector4(1, 0, 0, 1)), (draw.GetFloat("_Weight"), draw.GetVector("_Color")));
        Assert.Equal("a", draw.MainTexture!.Name);
    }

    [Fact]
    public void A_frame_without_changes_makes_no_garbage()
    {
        for (var i = 0; i < 20; i++) studio.Add("mesh", 5 + i, i % 2 == 0 ? ShaderLibrary.Diffuse : ShaderLibrary.Transparent);
        studio.World.Create("light").Add<DirectionalLight>();
        // The first frames may allocate, for example while buffers grow to the size of the scene.
        // Only the frames after them are measured.
        studio.Stage.Step(frames: 10);
        var before = GC.GetAllocatedBytesForCurrentThread();
        studio.Stage.Step(frames: 100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
