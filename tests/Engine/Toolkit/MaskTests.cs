namespace Vorn.Engine.Tests;

public sealed class MaskTests : IDisposable
{
    readonly Easel easel = new();

    public void Dispose() => easel.Dispose();

    /// <summary>What a graphic is drawn with: reference, operation, read mask, write mask, colour mask.</summary>
    static (float, float, float, float, float) StencilOf(Material? material) => material == null ? default : (
        material.GetFloat("_Stencil"), material.GetFloat("_StencilOp"), material.GetFloat("_StencilReadMask"),
        material.GetFloat("_StencilWriteMask"), material.GetFloat("_ColorMask"));

    [Fact]
    public void A_mask_sets_its_bit_for_what_is_below_it_and_clears_it_again()
    {
        var outer = easel.AddImage(1, size: 50);
        var inner = easel.AddImage(2, size: 50, parent: outer);
        easel.AddImage(3, parent: inner);
        easel.AddImage(4, parent: outer);
        easel.AddImage(5);
        var mask = outer.Object.Add<Mask>();
        inner.Object.Add<Mask>().ShowsGraphic = false;

        var batches = easel.Draw().Batches;
        Assert.Equal([1, 2, 3, 2, 4, 1, 5], batches.Select(batch => (int)batch.Vertices[0].Color.R));
        Assert.Equal(
            [(1, 2, 0, 1, 15), (3, 2, 1, 2, 0), (3, 0, 3, 0, 15), (1, 2, 1, 2, 0), (1, 0, 1, 0, 15), (0, 2, 0, 1, 0), default],
            batches.Select(batch => StencilOf(batch.Material)));

        mask.Enabled = false;
        Assert.Equal("1 2( 3 ) 4 5", easel.Order());
        inner.Enabled = false;
        Assert.Equal("1 3 4 5", easel.Order());
        Assert.Equal(0, easel.Stage.App.Canvases.MaskedMaterials.Count);
    }

    [Fact]
    public void Depth_counts_from_the_nearest_canvas_with_a_picture_of_its_own()
    {
        var outer = easel.AddImage(1);
        outer.Object.Add<Mask>();
        var canvas = easel.AddCanvas("inner", 5, outer.Transform);
        canvas.OverridesSorting = true;
        var free = easel.AddImage(2, parent: canvas);
        free.Object.Add<Mask>();
        var masked = easel.AddImage(3, parent: free);
        easel.Draw();
        Assert.Equal((1, 0, 1, 0, 15), StencilOf(masked.MaterialForRendering));
        canvas.OverridesSorting = false;
        easel.Draw();
        Assert.Equal((3, 0, 3, 0, 15), StencilOf(masked.MaterialForRendering));
    }

    [Fact]
    public void Graphics_with_the_same_material_share_its_masked_copy_until_the_last_leaves()
    {
        var copies = easel.Stage.App.Canvases.MaskedMaterials;
        var (mask, material) = (easel.AddImage(1, size: 50), new Material(easel.Stage.App.Renderer.DefaultMaterial));
        mask.Object.Add<Mask>();
        var (one, two) = (easel.AddImage(2, parent: mask), easel.AddImage(3, parent: mask));
        one.Material = two.Material = material;
        Assert.Equal("1( 2 3 )", easel.Order());
        var copy = one.MaterialForRendering!;
        Assert.Same(copy, two.MaterialForRendering);
        // Two more belong to the mask itself.
        Assert.Equal(3, copies.Count);

        one.Material = null;
        Assert.NotSame(copy, one.MaterialForRendering);
        Assert.True(copy.Exists());
        two.Transform.SetParent(easel.Canvas.Transform);
        easel.Draw();
        Assert.Same(material, two.MaterialForRendering);
        Assert.False(copy.Exists());
        mask.Object.DestroyNow();
        Assert.Equal(0, copies.Count);
    }

    [Fact]
    public void A_masked_copy_follows_its_original_but_keeps_what_was_set_on_it()
    {
        var shader = new Shader
        {
            Properties = new[] { "_Stencil", "_Percent", "_Speed" }.ToDictionary(name => name, _ => default(ShaderProperty)),
            Keywords = ["GREY"],
        };
        var mask = easel.AddImage(1, size: 50);
        mask.Object.Add<Mask>();
        var bar = easel.AddImage(2, parent: mask);
        bar.Material = new Material(shader);
        easel.Draw();
        bar.MaterialForRendering!.SetFloat("_Speed", 3);
        bar.Material.SetFloat("_Percent", 0.5f);
        bar.Material.SetFloat("_Stencil", 77);
        bar.Material.SetKeyword("GREY", true);
        easel.Draw();
        var drawn = bar.MaterialForRendering!;
        Assert.Equal((0.5f, 3, 1), (drawn.GetFloat("_Percent"), drawn.GetFloat("_Speed"), drawn.GetFloat("_Stencil")));
        Assert.True(drawn.GetKeyword("GREY"));
    }

    [Fact]
    public void A_graphic_may_go_on_with_its_own_material_and_take_over_the_stencil()
    {
        var mask = easel.AddImage(1, size: 50);
        mask.Object.Add<Mask>();
        var own = easel.World.Create("own", mask.Transform).Add<Stubborn>();
        own.Material = new Material(easel.Stage.App.Renderer.DefaultMaterial);
        var drawn = easel.Draw().Batches[1].Material;
        Assert.Same(own.Material, drawn);
        Assert.Equal((1, 0, 1, 0, 15), StencilOf(drawn));
    }

    [Fact]
    public void What_lies_outside_of_its_masks_is_not_drawn()
    {
        var outer = easel.AddImage(1, size: 50);
        outer.Object.Add<Mask>();
        var inner = easel.AddImage(2, x: 40, size: 50, parent: outer);
        inner.Object.Add<Mask>();
        easel.AddImage(3, x: 45, parent: inner);
        easel.AddImage(4, x: 55, parent: inner);
        easel.AddImage(5, x: 55, parent: outer);
        Assert.Equal("1( 2( 3 ) )", easel.Order());
        outer.Color = Color.Clear;
        Assert.Equal("", easel.Order());
    }

    [Fact]
    public void Masks_deeper_than_the_stencil_cut_nothing_off()
    {
        var parent = easel.AddImage(1);
        for (byte i = 2; i < 12; i++)
        {
            parent.Object.Add<Mask>();
            parent = easel.AddImage(i, parent: parent);
        }
        Assert.Equal("1( 2( 3( 4( 5( 6( 7( 8( 9 10 11 ) ) ) ) ) ) ) )", easel.Order());
        Assert.Equal((255, 0, 255, 0, 15), StencilOf(parent.MaterialForRendering));
    }

    sealed class Stubborn : Image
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
