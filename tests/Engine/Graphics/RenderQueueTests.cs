/*
 * Checks how a frame's draws are culled, sorted and grouped, and which lightmap, light, shader and
 * state each of them gets. Tests add meshes at a distance from the fixture's camera, then compare
 * the recorded draws of a frame, or DrawOrder, which gives the mesh names in drawing order.
 * Several tests draw, change the scene and draw again, because renderers keep state between
 * frames: their place in the queue, their visibility and their own materials. The last test steps
 * whole frames and measures what they allocate.
 */
using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class RenderQueueTests : IDisposable
{
    readonly RenderStage fixture = new();

    public void Dispose() => fixture.Dispose();

    [Fact]
    public void Opaque_meshes_draw_front_to_back_then_transparent_ones_by_order_and_back_to_front()
    {
        fixture.Add("glass near", 2, ShaderLibrary.Transparent);
        fixture.Add("glass far", 9, ShaderLibrary.Transparent);
        fixture.Add("glass below", 1, ShaderLibrary.Transparent).SortingOrder = -1;
        fixture.Add("glass on top", 8, ShaderLibrary.Transparent).SortingOrder = 3;
        fixture.Add("far", 7);
        // Sorting orders apply to transparent meshes only. This opaque one has 5 and still comes
        // first, because it is nearest.
        fixture.Add("near", 1).SortingOrder = 5;
        fixture.Add("middle", 3);
        Assert.Equal("near middle far glass below glass far glass near glass on top", fixture.DrawOrder());
    }

    [Theory]
    [InlineData(false, "rock 2, rock 4, bark 5, bark 7, plain 3, rock 2 hull, rock 4 hull, bark 5 hull, bark 7 hull, ground 1")]
    [InlineData(true, "rock 2, rock 4, bark 5, bark 7, plain 3, ground 1, rock 2 hull, rock 4 hull, bark 5 hull, bark 7 hull")]
    public void Opaque_draws_are_grouped_by_pass_and_material_around_the_ground(bool isSoftware, string expected)
    {
        ((RecordingDevice)fixture.Pipeline.Device).IsSoftware = isSoftware;
        const string fragment = "fragment\n  void main() { }\n", texture = "properties\n  _MainTex texture\n";
        fixture.Pipeline.Shaders.Add(Shader.Parse($"{texture}{fragment}pass\n  queue ground\n", "ground"));
        // Two passes make two draws of each mesh. The second one, with its front faces culled, is
        // the "hull" in the expected text.
        fixture.Pipeline.Shaders.Add(Shader.Parse($"{texture}{fragment}pass\npass\n  cull front\n", "outlined"));
        var (rock, bark) = (fixture.MakeMaterial("rock", "outlined"), fixture.MakeMaterial("bark", "outlined"));
        fixture.Add("ground", 1, "ground");
        fixture.Add("plain", 3);
        // The distances are deliberately unsorted. Even ones share the rock material and odd ones
        // bark, and the draws take their names from these, not from the empty mesh name.
        foreach (var distance in new[] { 7, 4, 2, 5 }) fixture.Add("", distance).SharedMaterial = distance % 2 == 0 ? rock : bark;
        // Grouping by material wins over distance: bark at 7 is drawn before the plain mesh at 3.
        // Distance only sorts within a group, as in rock 2, rock 4.
        Assert.Equal(
            expected,
            string.Join(", ", fixture.Draw().Select(draw =>
                $"{draw.MainTexture!.Name} {draw.ToWorld.Translation.Z}{(draw.Pass == 1 ? " hull" : "")}")));
    }

    [Fact]
    public void Removing_renderers_keeps_the_order_of_the_others()
    {
        // All five are equally far away and transparent, so only the order in which they were
        // added decides.
        var all = "abcde".Select(name => fixture.Add($"{name}", 5, ShaderLibrary.Transparent)).ToArray();
        all[1].Enabled = false;
        Assert.Equal("a c d e", fixture.DrawOrder());
        all[3].Enabled = false;
        // A renderer that is enabled again goes to the end of the order, which is why b comes
        // after c and e. Removing a and d must not swap the others.
        all[1].Enabled = true;
        all[0].Enabled = false;
        Assert.Equal("c e b", fixture.DrawOrder());
    }

    [Fact]
    public void Renderer_is_visible_while_any_camera_has_it_in_view()
    {
        // This is far behind the main camera, but 5 units in front of the preview camera that is
        // added below at -505.
        var hidden = fixture.Add("preview model", -500);
        fixture.Draw();
        Assert.False(hidden.IsVisible);
        var preview = fixture.World.Create("preview").Add<Camera>();
        preview.Target = new RenderTexture(8, 8);
        preview.Transform.Position = new Vector3(0, 0, -505);
        fixture.Draw();
        Assert.True(hidden.IsVisible);
        preview.Enabled = false;
        // IsVisible tells what rendered frames have seen, so it can only turn false after frames
        // without the preview camera.
        fixture.Stage.Step(frames: 2);
        Assert.False(hidden.IsVisible);
    }

    [Theory]
    [InlineData(1, 1, false)]
    [InlineData(9, 1, true)]
    [InlineData(9, 20, false)]
    public void Distant_submeshes_replace_the_others_where_a_mesh_is_small(float distance, float scale, bool expected)
    {
        var preview = fixture.World.Create("preview").Add<Camera>();
        // The target has the same 100 by 200 pixels as the screen, yet the preview keeps the full
        // submeshes in all three cases.
        preview.Target = new RenderTexture(100, 200);
        var figure = fixture.Add("figure", distance);
        // Size on screen counts, not distance alone: at distance 9 the figure is reduced at scale
        // 1, but drawn in full at scale 20.
        figure.Transform.LocalScale = new Vector3(scale);
        // As long as the mesh has no distant submeshes, the full ones are drawn however small it
        // is. Adding some takes effect in the next frame.
        Assert.Equal([false, false], fixture.Draw().Select(static draw => draw.IsDistant));
        fixture.Triangle.DistantSubmeshes.Add([0, 1, 2]);
        Assert.Equal(
            [("camera", expected), ("preview", false)],
            fixture.Draw().Select(static draw => (draw.Camera!.Object.Name, draw.IsDistant)));
    }

    [Fact]
    public void Draws_get_the_lightmap_of_their_slot()
    {
        var (baked, beyond) = (fixture.Add("baked", 1), fixture.Add("beyond", 2));
        baked.LightmapIndex = 1;
        baked.LightmapScaleOffset = new Vector4(2, 3, 4, 5);
        // Only slots 0 and 1 will exist. An index past the end gives the draw an empty lightmap
        // and no error.
        beyond.LightmapIndex = 2;

        var slot = new Lightmap(new Texture2D(1, 1), new Texture2D(1, 1));
        fixture.Pipeline.Lightmaps = [new Lightmap(new Texture2D(1, 1)), slot];
        // Until the directional mode is set below, a draw gets the slot without its direction
        // texture, even if the slot has one.
        Assert.Equal([slot with { Direction = null }, default], fixture.Draw().Select(draw => draw.Lightmap));
        fixture.Pipeline.LightmapMode = LightmapMode.CombinedDirectional;
        var first = fixture.Draw()[0];
        Assert.Equal((slot, baked.LightmapScaleOffset), (first.Lightmap, first.LightmapScaleOffset));
    }

    [Fact]
    public void Meshes_outside_every_camera_are_culled()
    {
        var shown = fixture.Add("a", 5);
        var (behind, off) = (fixture.Add("behind", -5), fixture.Add("off", 5));
        off.Enabled = false;
        fixture.Add("beyond", 2000);
        // Added in view and moved out afterwards, so stale bounds would leave it visible.
        fixture.Add("hidden by moving", 5).Transform.Position = new Vector3(0, -500, 5);
        fixture.Add("without mesh", 5).Mesh = null;
        // A list with a null material draws nothing for that entry, just as a missing mesh does.
        fixture.Add("without material", 5).SharedMaterials = [null];
        Assert.Equal("a", fixture.DrawOrder());

        // The centre is outside the view, but the edge is inside.
        shown.Transform.Position = new Vector3(0, 3.3f, 5);
        Assert.Equal("a", fixture.DrawOrder());
        shown.Transform.Position = new Vector3(0, 4, 5);
        // A mesh that was culled and one that was disabled both have to come back, in the order in
        // which they were added.
        behind.Transform.Position = new Vector3(0, 0, 5);
        off.Enabled = true;
        Assert.Equal("behind off", fixture.DrawOrder());
        behind.Object.Destroy();
        off.Object.Active = false;
        fixture.Stage.Step();
        Assert.Equal("", fixture.DrawOrder());
    }

    [Fact]
    public void Single_frame_meshes_capture_their_material_values()
    {
        var warning = fixture.MakeMaterial("warning");
        var other = fixture.World.Create("other").Add<Camera>();
        void Show(float fill, Camera? camera = null)
        {
            // The offset is read back as the third component of the _MainTex vector, so each draw
            // reveals the value the material had when it was queued.
            warning.SetTextureScaleOffset("_MainTex", Vector2.One, new Vector2(fill, 0));
            fixture.Pipeline.DrawMesh(fixture.Triangle, Matrix4x4.CreateTranslation(0, 0, 5 + fill), warning, camera: camera);
        }

        Show(0.25f);
        Show(0.5f, other);
        Show(0.75f, fixture.Camera);
        // Both cameras are limited to the default layer before the frame is drawn, so this mesh
        // appears nowhere.
        fixture.Pipeline.DrawMesh(fixture.Triangle, Matrix4x4.CreateTranslation(0, 0, 9), warning, Layers.Map);
        // Sets the material back before anything is drawn. The expected 0.25, 0.5 and 0.75 are
        // possible only if DrawMesh saves the values at the call.
        warning.SetTextureScaleOffset("_MainTex", Vector2.One, Vector2.Zero);
        fixture.Camera.Layers = other.Layers = Layers.Default;
        // The mesh without a camera is drawn once by each of the two, and those with a camera only
        // by the one they name: four draws from three calls.
        Assert.Equal(
            ["camera 0.25", "camera 0.75", "other 0.25", "other 0.5"],
            fixture.Draw().Select(draw => $"{draw.Camera!.Object.Name} {draw.GetVector("_MainTex").Z}"));
        Assert.Empty(fixture.Draw());
    }

    [Fact]
    public void Renderer_instantiates_its_materials_on_first_access()
    {
        var (first, second) = (fixture.Add("a", 5), fixture.Add("b", 5));
        var shared = second.SharedMaterial = first.SharedMaterial!;
        shared.Name = "stone";
        // The getter replaces the renderer's shared material with a copy, so changes to it don't
        // reach the second renderer. Use SharedMaterial to look at a material without copying it.
        var own = first.Material!;
        Assert.Equal("stone (Instance)", own.Name);
        Assert.Same(own, first.Material);
        Assert.Same(own, first.SharedMaterial);
        Assert.Same(shared, second.SharedMaterial);

        own.SetColor("_Color", new Color(1, 0, 0));
        Assert.Equal(Color.White, shared.GetColor("_Color"));
        second.SharedMaterials = [own, shared];
        Assert.Equal(["stone (Instance)", "stone (Instance)"], second.Materials.Select(material => material!.Name));
        // A copy belongs to the renderer that made it. When another renderer is given it, that one
        // makes a further copy on access.
        Assert.NotSame(own, second.Material);
    }

    [Fact]
    public void Light_affects_only_its_layers()
    {
        fixture.Add("actor", 1).Object.Layer = Layers.Actor;
        fixture.Add("ground", 2);
        Assert.Equal([false, false], fixture.Draw().Select(draw => draw.Lit));
        var light = fixture.World.Create("light").Add<DirectionalLight>();
        light.Layers = Layers.Actor;
        Assert.Equal([true, false], fixture.Draw().Select(draw => draw.Lit));
        // With several lights, the last one is used while it is enabled.
        var second = fixture.World.Create("second").Add<DirectionalLight>();
        // The second light has default layers and reaches both meshes. Disabling it brings back
        // the first light with its narrower layers.
        Assert.Equal([true, true], fixture.Draw().Select(draw => draw.Lit));
        second.Enabled = false;
        Assert.Equal([true, false], fixture.Draw().Select(draw => draw.Lit));
        light.Enabled = false;
        Assert.Equal([false, false], fixture.Draw().Select(draw => draw.Lit));
    }

    [Fact]
    public void Replacement_shader_draws_every_mesh_with_the_matching_properties()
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
        fixture.Add("a", 5).SharedMaterial!.SetColor("_Color", new Color(1, 0, 0));
        fixture.Camera.ReplacementShader = silhouette;
        var draw = Assert.Single(fixture.Draw());
        Assert.Same(silhouette, draw.Shader);
        // Values are matched by property name: the colour comes from the mesh's material, and the
        // weight, which that lacks, from the replacement shader's default.
        Assert.Equal((4, new Vector4(1, 0, 0, 1)), (draw.GetFloat("_Weight"), draw.GetVector("_Color")));
        Assert.Equal("a", draw.MainTexture!.Name);
    }

    [Fact]
    public void Material_decides_which_sides_are_drawn_if_its_shader_lets_it()
    {
        const string Pass = "\npass\n  cull front\nfragment\n  void main() { result = tint; }";
        // Declaring _Cull hands the choice to the material: the default of 0 already gives
        // Cull.Back, although the pass says front.
        var material = new Material(Shader.Parse("properties\n  _Cull float 0" + Pass, "sided"));
        var renderer = fixture.Add("a", 5);
        renderer.SharedMaterial = material;
        Assert.Equal(Cull.Back, Assert.Single(fixture.Draw()).State.Cull);
        material.SetFloat("_Cull", (float)Cull.Off);
        Assert.Equal(Cull.Off, Assert.Single(fixture.Draw()).State.Cull);
        // This shader has the same pass but no _Cull property, so the pass's own setting stays in
        // force.
        renderer.SharedMaterial = new Material(Shader.Parse(Pass, "fixed"));
        Assert.Equal(Cull.Front, Assert.Single(fixture.Draw()).State.Cull);
    }

    [Fact]
    public void Unchanged_frame_does_not_allocate()
    {
        // Opaque and transparent meshes alternate, so that both ways of sorting are measured.
        for (var i = 0; i < 20; i++) fixture.Add("mesh", 5 + i, i % 2 == 0 ? ShaderLibrary.Diffuse : ShaderLibrary.Transparent);
        fixture.World.Create("light").Add<DirectionalLight>();
        // The first frames may allocate while buffers grow, so they run before the measurement.
        fixture.Stage.Step(frames: 10);
        // The 100 frames run three times and the lowest result counts, so a single run without
        // allocations is enough to pass.
        Assert.Equal(0, Garbage.Of(() => fixture.Stage.Step(frames: 100)));
    }
}
