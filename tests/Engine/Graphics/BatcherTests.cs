/*
 * Checks how quads and triangle lists painted in one frame are merged into draw calls, and what
 * vertices they end up with. Paint adds a component whose OnGui hands the pipeline's overlay
 * painter to the test's callback and then finishes the overlay; the fixture then returns the
 * recorded draws. The assertions read textures, stencil state and vertices from those draws. A
 * quad takes six vertices, because indices are expanded into plain triangles.
 */
using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class BatcherTests : IDisposable
{
    static readonly Quad Square = new(new(10, 20, 0), new(2, 0, 0), new(0, 1, 0), new Rect(0, 0, 1, 1), Color32.White);

    readonly RenderStage fixture = new();

    public void Dispose() => fixture.Dispose();

    sealed class PaintCallback(Action<IPainter> paint) : Component
    {
        protected internal override void OnGui()
        {
            paint(App.RenderPipeline.Overlay);
            App.RenderPipeline.FinishOverlay();
            // Each callback paints in one frame only. If it stayed enabled, a later Paint in the
            // same test would repeat it, and the check that painting nothing draws nothing would
            // fail.
            Enabled = false;
        }
    }

    /// <summary>Draws on top of everything, as the immediate-mode GUI does.</summary>
    IReadOnlyList<RecordedDraw> Paint(Action<IPainter> paint)
    {
        fixture.World.Create("painting").Add(new PaintCallback(paint));
        return fixture.Draw();
    }

    [Fact]
    public void Consecutive_quads_share_a_draw_call_until_texture_or_material_changes()
    {
        var (atlas, photo) = (new Texture2D(1, 1) { Name = "atlas" }, new Texture2D(1, 1) { Name = "photo" });
        var masked = new Material(fixture.Pipeline.DefaultMaterial);
        masked.SetFloat("_Stencil", 1);
        masked.SetFloat("_StencilComp", (float)Comparison.Equal);
        var draws = Paint(painter =>
        {
            painter.Draw(Square, null, atlas);
            painter.Draw([new Vertex(), new Vertex(), new Vertex()], [0, 1, 2], null, atlas, Matrix4x4.Identity);
            painter.Draw(Square, masked, atlas);
            painter.Draw(Square, masked, photo);
            // An empty list adds no vertices and must not end the batch, although its material and
            // texture differ from those of the two photo quads around it.
            painter.Draw([], [], null, null, Matrix4x4.Identity);
            painter.Draw(Square, masked, photo);
            painter.Draw(Square, null, null);
        });
        // The quad's 6 vertices and the triangle's 3 make 9; the masked quad starts a new draw
        // with 6; the two photo quads make 12. A null texture is drawn with the one named "white".
        Assert.Equal(
            ["atlas 9", "atlas 6", "photo 12", "white 6"],
            draws.Select(draw => $"{draw.MainTexture!.Name} {draw.Vertices.Count}"));
        Assert.Equal([false, true, true, false], draws.Select(draw => draw.State.Stencil.Comparison == Comparison.Equal));
        Assert.Empty(Paint(_ => { }));
    }

    [Fact]
    public void Vertices_are_transformed_by_the_quad_and_the_matrix()
    {
        // The turn comes first, then the shift: (1, 2, 3) becomes (-2, 1, 3) and then (98, 1, 3).
        var turn = Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(100, 0, 0);
        var corner = new Vertex(new Vector3(1, 2, 3), new Vector2(0.25f, 0.75f), new Color32(1, 2, 3, 4));
        var draw = Assert.Single(Paint(painter =>
        {
            painter.Draw(Square, null, null);
            painter.Draw([default, corner], [1, 0, 1], null, null, turn);
        }));
        // The centre (10, 20) plus and minus the half axes (2, 0) and (0, 1) gives x from 8 to 12
        // and y from 19 to 21, as two triangles.
        Vector3[] square = [new(8, 21, 0), new(12, 21, 0), new(12, 19, 0), new(12, 19, 0), new(8, 19, 0), new(8, 21, 0)];
        Assert.Equal(square, draw.Vertices.Take(6).Select(vertex => vertex.Position));
        Assert.Equal([new(0, 1), new(1, 1), new(1, 0)], draw.Vertices.Take(3).Select(vertex => vertex.Uv));
        // Indices 1, 0, 1 follow the quad's six vertices, so vertices 6 and 8 are the corner and 7
        // is the default vertex, which only gets shifted.
        Assert.True(draw.Vertices[6].Position.Near(new Vector3(98, 1, 3)), $"{draw.Vertices[6].Position}");
        Assert.Equal((corner.Uv, corner.Color), (draw.Vertices[8].Uv, draw.Vertices[8].Color));
        Assert.Equal(new Vector3(100, 0, 0), draw.Vertices[7].Position);
    }

    [Fact]
    public void Thousands_of_quads_take_one_draw_call()
    {
        var draw = Assert.Single(Paint(painter =>
        {
            for (var i = 0; i < 10_000; i++) painter.Draw(Square with { Center = new Vector3(i, 0, 0) }, null, null);
        }));
        Assert.Equal(60_000, draw.Vertices.Count);
        // The last but one vertex is on the left edge of the last quad: 9999 - 2 + 4 = 10001.
        Assert.Equal(10_001, draw.Vertices[^2].Position.X + 4, 0.01);
    }
}
