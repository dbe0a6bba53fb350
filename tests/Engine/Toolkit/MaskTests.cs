/*
 * Checks how Mask clips its children with stencil bits, shares the changed materials and culls
 * hidden graphics. Drawing a mask gives one batch that sets its bit, then the children that test
 * it, then a batch that clears it. DrawOrder shows the first as "1(" and the last as ")".
 * StencilOf reads the stencil settings of a material. The masked copies are counted in the
 * Canvases object of the stage, and they must be gone when nothing uses them.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class MaskTests : IDisposable
{
    readonly CanvasStage fixture = new();

    public void Dispose() => fixture.Dispose();

    /// <summary>Returns a material's stencil reference, operation, read mask, write mask and colour mask.</summary>
    static (float, float, float, float, float) StencilOf(Material? material) => material == null ? default : (
        material.GetFloat("_Stencil"), material.GetFloat("_StencilOp"), material.GetFloat("_StencilReadMask"),
        material.GetFloat("_StencilWriteMask"), material.GetFloat("_ColorMask"));

    /// <summary>
    /// The outer mask uses bit 1 and the inner one bit 2. The inner mask writes reference 3 through
    /// write mask 2, but only where bit 1 is set, because its read mask is 1. Its child needs both
    /// bits, so it compares with 3. To clear bit 2, the same area is drawn with reference 1. Colour
    /// mask 0 hides the clearing batches and the mask with ShowsGraphic off.
    /// </summary>
    [Fact]
    public void Mask_sets_its_stencil_bit_for_its_children_and_clears_it_afterwards()
    {
        var outer = fixture.AddImage(1, size: 50);
        var inner = fixture.AddImage(2, size: 50, parent: outer);
        fixture.AddImage(3, parent: inner);
        fixture.AddImage(4, parent: outer);
        fixture.AddImage(5);
        var mask = outer.Object.Add<Mask>();
        inner.Object.Add<Mask>().ShowsGraphic = false;

        var batches = fixture.Draw().Batches;
        Assert.Equal([1, 2, 3, 2, 4, 1, 5], batches.Select(batch => (int)batch.Vertices[0].Color.R));
        Assert.Equal(
            [(1, 2, 0, 1, 15), (3, 2, 1, 2, 0), (3, 0, 3, 0, 15), (1, 2, 1, 2, 0), (1, 0, 1, 0, 15), (0, 2, 0, 1, 0), default],
            batches.Select(batch => StencilOf(batch.Material)));

        // With the outer mask disabled, image 1 is an ordinary graphic and the inner mask becomes
        // the first level.
        mask.Enabled = false;
        Assert.Equal("1 2( 3 ) 4 5", fixture.DrawOrder());
        // A mask whose graphic is disabled does not mask, so 3 is drawn normally and no masked
        // material may remain.
        inner.Enabled = false;
        Assert.Equal("1 3 4 5", fixture.DrawOrder());
        Assert.Equal(0, fixture.Stage.App.Canvases.MaskedMaterials.Count);
    }

    /// <summary>
    /// While the inner canvas sorts itself, it is drawn apart from the outer mask, so its own mask
    /// starts again at bit 1. Once merged, that mask is the second level and its child needs 1 + 2
    /// = 3.
    /// </summary>
    [Fact]
    public void Stencil_depth_restarts_at_a_canvas_that_overrides_sorting()
    {
        var outer = fixture.AddImage(1);
        outer.Object.Add<Mask>();
        var canvas = fixture.AddCanvas("inner", 5, outer.Transform);
        canvas.OverridesSorting = true;
        var free = fixture.AddImage(2, parent: canvas);
        free.Object.Add<Mask>();
        var masked = fixture.AddImage(3, parent: free);
        fixture.Draw();
        Assert.Equal((1, 0, 1, 0, 15), StencilOf(masked.MaterialForRendering));
        canvas.OverridesSorting = false;
        fixture.Draw();
        Assert.Equal((3, 0, 3, 0, 15), StencilOf(masked.MaterialForRendering));
    }

    [Fact]
    public void Masked_material_is_shared_until_its_last_graphic_releases_it()
    {
        var copies = fixture.Stage.App.Canvases.MaskedMaterials;
        var (mask, material) = (fixture.AddImage(1, size: 50), new Material(fixture.Stage.App.RenderPipeline.DefaultMaterial));
        mask.Object.Add<Mask>();
        var (one, two) = (fixture.AddImage(2, parent: mask), fixture.AddImage(3, parent: mask));
        one.Material = two.Material = material;
        Assert.Equal("1( 2 3 )", fixture.DrawOrder());
        var copy = one.MaterialForRendering!;
        // Both images have the same source material and the same stencil state, so they share one
        // copy.
        Assert.Same(copy, two.MaterialForRendering);
        // The mask itself uses two more.
        Assert.Equal(3, copies.Count);

        // This image now needs a copy of the default material, while the other one keeps the old
        // copy alive.
        one.Material = null;
        Assert.NotSame(copy, one.MaterialForRendering);
        Assert.True(copy.Exists());
        // Leaving the mask releases the last use: the image returns to its source material and the
        // copy is destroyed.
        two.Transform.SetParent(fixture.Canvas.Transform);
        fixture.Draw();
        Assert.Same(material, two.MaterialForRendering);
        Assert.False(copy.Exists());
        mask.Object.DestroyNow();
        Assert.Equal(0, copies.Count);
    }

    [Fact]
    public void Masked_material_follows_its_source_but_keeps_its_overrides()
    {
        // The shader declares just the properties and the keyword that this test sets, so each can
        // be followed from the source to the copy.
        var shader = new Shader
        {
            Properties = new[] { "_Stencil", "_Percent", "_Speed" }.ToDictionary(name => name, _ => default(ShaderProperty)),
            Keywords = ["GREY"],
        };
        var mask = fixture.AddImage(1, size: 50);
        mask.Object.Add<Mask>();
        var bar = fixture.AddImage(2, parent: mask);
        bar.Material = new Material(shader);
        // The first draw creates the masked copy, which must exist before a value can be set on it
        // alone.
        fixture.Draw();
        bar.MaterialForRendering!.SetFloat("_Speed", 3);
        bar.Material.SetFloat("_Percent", 0.5f);
        bar.Material.SetFloat("_Stencil", 77);
        bar.Material.SetKeyword("GREY", true);
        // The next draw brings over the changed percentage and keyword. The speed set on the copy
        // survives, and so does the stencil reference 1 of the mask, despite the 77 in the source.
        fixture.Draw();
        var drawn = bar.MaterialForRendering!;
        Assert.Equal((0.5f, 3, 1), (drawn.GetFloat("_Percent"), drawn.GetFloat("_Speed"), drawn.GetFloat("_Stencil")));
        Assert.True(drawn.GetKeyword("GREY"));
    }

    [Fact]
    public void Graphic_can_keep_its_own_material_and_copy_the_stencil_state()
    {
        var mask = fixture.AddImage(1, size: 50);
        mask.Object.Add<Mask>();
        var own = fixture.World.Create("own", mask.Transform).Add<OwnMaterialImage>();
        own.Material = new Material(fixture.Stage.App.RenderPipeline.DefaultMaterial);
        // Batch 0 belongs to the mask, so batch 1 is its child.
        var drawn = fixture.Draw().Batches[1].Material;
        Assert.Same(own.Material, drawn);
        Assert.Equal((1, 0, 1, 0, 15), StencilOf(drawn));
    }

    /// <summary>
    /// The masks cover X 0 to 50 and 40 to 90, so only 40 to 50 is visible inside both. Image 3
    /// starts at 45 and is kept. Image 4 lies within the inner mask but outside the outer one and
    /// is dropped, as is 5.
    /// </summary>
    [Fact]
    public void Graphics_outside_their_masks_are_culled()
    {
        var outer = fixture.AddImage(1, size: 50);
        outer.Object.Add<Mask>();
        var inner = fixture.AddImage(2, x: 40, size: 50, parent: outer);
        inner.Object.Add<Mask>();
        fixture.AddImage(3, x: 45, parent: inner);
        fixture.AddImage(4, x: 55, parent: inner);
        fixture.AddImage(5, x: 55, parent: outer);
        Assert.Equal("1( 2( 3 ) )", fixture.DrawOrder());
        // A fully transparent mask graphic draws nothing, and its children disappear with it.
        outer.Color = Color.Clear;
        Assert.Equal("", fixture.DrawOrder());
    }

    /// <summary>
    /// Images 1 to 10 have masks, but the stencil has eight bits. Masks 9 and 10 are drawn as plain
    /// graphics, and the innermost image tests the eight available bits: 255.
    /// </summary>
    [Fact]
    public void Masks_nested_beyond_the_stencil_depth_do_not_clip()
    {
        var parent = fixture.AddImage(1);
        // Each round puts a mask on the current image and continues with a new child, so the last
        // image has none.
        for (byte i = 2; i < 12; i++)
        {
            parent.Object.Add<Mask>();
            parent = fixture.AddImage(i, parent: parent);
        }
        Assert.Equal("1( 2( 3( 4( 5( 6( 7( 8( 9 10 11 ) ) ) ) ) ) ) )", fixture.DrawOrder());
        Assert.Equal((255, 0, 255, 0, 15), StencilOf(parent.MaterialForRendering));
    }

    /// <summary>
    /// The mask is a 100 pixel square that turns around its bottom left corner at the origin. At 45
    /// degrees it is a diamond standing on that corner, so (0, 70) is inside. The point (95, 95)
    /// lies about 134 pixels along its lower right edge, beyond the 100 pixel side.
    /// </summary>
    [Theory]
    [InlineData(0, 95, 95, false)]
    [InlineData(0, 95, 105, true)]
    [InlineData(45, 0, 70, false)]
    [InlineData(45, 95, 95, true)]
    public void Mask_clips_screen_positions_outside_its_rectangle(float angle, float x, float y, bool isClipped)
    {
        var mask = fixture.AddImage(1, size: 100);
        mask.Object.Add<Mask>();
        mask.Transform.Euler = new Vector3(0, 0, angle);
        var child = fixture.AddImage(2, parent: mask);
        Assert.Equal(isClipped, Mask.Clips(child.Transform, new Vector2(x, y)));
    }

    /// <summary>
    /// Draws with its own material instead of the masked copy. It copies each shader property from
    /// the copy first, so the stencil settings still apply. Material must be set before this is
    /// read.
    /// </summary>
    sealed class OwnMaterialImage : Image
    {
        public override Material? MaterialForRendering
        {
            get
            {
                var masked = base.MaterialForRendering!;
                foreach (var name in masked.Shader.Properties.Keys) Material!.SetVector(name, masked.GetVector(name));
                return Material;
            }
        }
    }
}
