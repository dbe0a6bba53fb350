/*
 * Checks the geometry that images generate for each image type, along with raw images, mesh
 * graphics and copies of templates. Tests configure an image on the fixture's canvas, draw one
 * frame and compare the recorded vertices. Images are placed by their bottom left corner, so
 * vertex positions can be read as offsets from the origin. The shared sprite has unequal borders
 * and covers only the right half of its texture, which exposes swapped sides and coordinates that
 * leave the sprite.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class ImageTests : IDisposable
{
    readonly CanvasStage fixture = new();
    // Half of the texture. Borders: 2 left, 1 bottom, 4 right and 3 top, around a 10 x 6 pixel centre.
    readonly Sprite sprite = new(new Texture2D(32, 10), new Rect(16, 0, 16, 10), default, new Borders(2, 1, 4, 3));

    public void Dispose() => fixture.Dispose();

    /// <summary>Formats each quad as "x y width height", in draw order.</summary>
    static string Quads(RecordingPainter painter, Func<Vertex, Vector2> part)
    {
        // The selector picks positions or texture coordinates, so both can be checked with the
        // same format.
        var corners = painter.Vertices.Select(part).ToArray();
        return string.Join(", ", corners.Chunk(4).Select(quad =>
        {
            // Clockwise from the top left corner.
            Assert.Equal((quad[0].X, quad[0].Y, quad[2].X, quad[2].Y), (quad[3].X, quad[1].Y, quad[1].X, quad[3].Y));
            // Corner 3 is the bottom left and corner 1 the top right, so their difference is the
            // size.
            var (at, size) = (quad[3], quad[1] - quad[3]);
            return FormattableString.Invariant($"{at.X:0.###} {at.Y:0.###} {size.X:0.###} {size.Y:0.###}");
        }));
    }

    /// <summary>
    /// Quads run from left to right and from the bottom row up. At 30 x 20 the borders leave a
    /// centre of 30 - 2 - 4 = 24 by 20 - 1 - 3 = 16. At 3 x 2 the borders need 6 x 4, so they are
    /// halved and nothing remains between them. Tiles repeat the 10 x 6 centre: 21 pixels leave 15,
    /// which gives one full tile and one cut to 5.
    /// </summary>
    [Theory]
    [InlineData(ImageType.Simple, 30, 20, true, "0 0 30 20")]
    [InlineData(ImageType.Sliced, 30, 20, true,
        "0 0 2 1, 2 0 24 1, 26 0 4 1, 0 1 2 16, 2 1 24 16, 26 1 4 16, 0 17 2 3, 2 17 24 3, 26 17 4 3")]
    [InlineData(ImageType.Sliced, 30, 20, false,
        "0 0 2 1, 2 0 24 1, 26 0 4 1, 0 1 2 16, 26 1 4 16, 0 17 2 3, 2 17 24 3, 26 17 4 3")]
    // Borders that don't fit are shrunk, and the centre is omitted.
    [InlineData(ImageType.Sliced, 3, 2, true, "0 0 1 0.5, 1 0 2 0.5, 0 0.5 1 1.5, 1 0.5 2 1.5")]
    [InlineData(ImageType.Tiled, 21, 10, true,
        "0 0 2 1, 2 0 10 1, 12 0 5 1, 17 0 4 1, 0 1 2 6, 2 1 10 6, 12 1 5 6, 17 1 4 6, 0 7 2 3, 2 7 10 3, 12 7 5 3, 17 7 4 3")]
    [InlineData(ImageType.Tiled, 16, 10, false, "0 0 2 1, 2 0 10 1, 12 0 4 1, 0 1 2 6, 12 1 4 6, 0 7 2 3, 2 7 10 3, 12 7 4 3")]
    public void Sliced_and_tiled_images_generate_the_expected_quads(
        ImageType type, float width, float height, bool fillCenter, string quads)
    {
        var image = fixture.AddImage(1);
        image.Sprite = sprite;
        image.ImageType = type;
        image.FillCenter = fillCenter;
        image.Transform.Rect!.SizeDelta = new Vector2(width, height);
        Assert.Equal(quads, Quads(fixture.Draw(), vertex => vertex.Position.Xy()));
    }

    /// <summary>
    /// The texture is 32 x 10 and the sprite starts at 0.5. The left border covers 2 / 32 = 0.063,
    /// a full tile 10 / 32 = 0.313 and the right border 4 / 32 = 0.125. The tile cut to 5 pixels
    /// uses 5 / 32 = 0.156, so it is cropped and not squeezed.
    /// </summary>
    [Theory]
    [InlineData(ImageType.Simple, "0.5 0 0.5 1")]
    [InlineData(ImageType.Tiled, "0.5 0 0.063 0.1, 0.563 0 0.313 0.1, 0.563 0 0.156 0.1, 0.875 0 0.125 0.1, "
        + "0.5 0.1 0.063 0.6, 0.563 0.1 0.313 0.6, 0.563 0.1 0.156 0.6, 0.875 0.1 0.125 0.6, "
        + "0.5 0.7 0.063 0.3, 0.563 0.7 0.313 0.3, 0.563 0.7 0.156 0.3, 0.875 0.7 0.125 0.3")]
    public void Texture_coordinates_stay_within_the_sprite(ImageType type, string quads)
    {
        var image = fixture.AddImage(1);
        image.Sprite = sprite;
        image.ImageType = type;
        image.Transform.Rect!.SizeDelta = new Vector2(21, 10);
        var painter = fixture.Draw();
        Assert.Equal(quads, Quads(painter, vertex => vertex.Uv));
        // A tiled image still needs only one batch, because its quads share the texture.
        Assert.Same(sprite.Texture, Assert.Single(painter.Batches).Texture);
    }

    /// <summary>
    /// The origin selects a side for linear fills, a corner for Radial90, the middle of a side for
    /// Radial180 and the starting side for Radial360. Angles are stretched with the rectangle: half
    /// of a Radial90 fill ends exactly in the opposite corner, although the image is 40 x 20. An
    /// eighth of a full turn likewise reaches a corner. A full fill gives a plain quad and an empty
    /// one no vertices.
    /// </summary>
    [Theory]
    [InlineData(FillMethod.Horizontal, 0, 0.25f, true, "0,20 10,20 10,0 0,0")]
    [InlineData(FillMethod.Horizontal, 1, 0.25f, true, "30,20 40,20 40,0 30,0")]
    [InlineData(FillMethod.Vertical, 0, 0.25f, true, "0,5 40,5 40,0 0,0")]
    [InlineData(FillMethod.Vertical, 1, 0.25f, true, "0,20 40,20 40,15 0,15")]
    // A triangle fan starts with its centre vertex.
    [InlineData(FillMethod.Radial90, 0, 0.5f, true, "0,0 0,20 40,20")]
    [InlineData(FillMethod.Radial90, 0, 0.5f, false, "0,0 40,20 40,0")]
    [InlineData(FillMethod.Radial90, 1, 0.5f, true, "0,20 40,20 40,0")]
    [InlineData(FillMethod.Radial90, 2, 0.5f, true, "40,20 40,0 0,0")]
    [InlineData(FillMethod.Radial90, 3, 0.5f, true, "40,0 0,0 0,20")]
    [InlineData(FillMethod.Radial180, 0, 0.5f, true, "20,0 0,0 0,20 20,20")]
    [InlineData(FillMethod.Radial180, 0, 0.25f, false, "20,0 40,20 40,0")]
    [InlineData(FillMethod.Radial180, 1, 0.5f, true, "0,10 0,20 40,20 40,10")]
    [InlineData(FillMethod.Radial180, 2, 0.5f, true, "20,20 40,20 40,0 20,0")]
    [InlineData(FillMethod.Radial180, 3, 0.5f, true, "40,10 40,0 0,0 0,10")]
    [InlineData(FillMethod.Radial360, 0, 0.5f, true, "20,10 20,0 0,0 0,20 20,20")]
    [InlineData(FillMethod.Radial360, 0, 0.25f, false, "20,10 40,10 40,0 20,0")]
    [InlineData(FillMethod.Radial360, 1, 0.25f, true, "20,10 40,10 40,0 20,0")]
    [InlineData(FillMethod.Radial360, 2, 0.25f, true, "20,10 20,20 40,20 40,10")]
    [InlineData(FillMethod.Radial360, 3, 0.125f, true, "20,10 0,10 0,20")]
    [InlineData(FillMethod.Radial360, 3, 1, true, "0,20 40,20 40,0 0,0")]
    [InlineData(FillMethod.Radial360, 3, 0, true, "")]
    public void Filled_images_show_their_fill_fraction(
        FillMethod method, int origin, float amount, bool clockwise, string corners)
    {
        var image = fixture.AddImage(1);
        image.Sprite = sprite;
        image.ImageType = ImageType.Filled;
        image.FillMethod = method;
        image.FillOrigin = origin;
        image.FillAmount = amount;
        image.FillClockwise = clockwise;
        image.Transform.Rect!.SizeDelta = new Vector2(40, 20);

        var vertices = fixture.Draw().Vertices.ToArray();
        // The small offset keeps tiny negative rounding errors from being printed as "-0".
        Assert.Equal(corners, string.Join(' ', vertices.Select(v => $"{v.Position.X + 0.001f:0.#},{v.Position.Y + 0.001f:0.#}")));
        // The 40 pixel width maps to half of the texture, hence X / 80 from 0.5. A partial fill
        // therefore cuts the picture off and does not squeeze it.
        Assert.All(vertices, v => Assert.True(v.Uv.Near(new Vector2(0.5f + (v.Position.X / 80), v.Position.Y / 20)), $"{v.Uv}"));
    }

    [Fact]
    public void All_triangles_of_all_types_are_clockwise()
    {
        // The divisors 4, 5 and 3 have no common factors, so 60 rounds combine each type with each
        // method and origin once, while the amount rises from 0 to 59 / 60.
        for (var i = 0; i < 60; i++)
        {
            var image = fixture.AddImage(1, size: 40);
            image.Sprite = sprite;
            image.ImageType = (ImageType)(i % 4);
            image.FillMethod = (FillMethod)(i % 5);
            image.FillOrigin = i % 3;
            image.FillClockwise = i % 2 == 0;
            image.FillAmount = i / 60f;
        }
        foreach (var batch in fixture.Draw().Batches)
        {
            foreach (var triangle in batch.Triangles.Chunk(3))
            {
                var (a, b, c) = (batch.Vertices[triangle[0]], batch.Vertices[triangle[1]], batch.Vertices[triangle[2]]);
                // With Y up, a clockwise triangle has a negative cross product. Zero is accepted
                // for triangles without an area.
                Assert.True(Vector3.Cross(b.Position - a.Position, c.Position - a.Position).Z <= 0);
            }
        }
    }

    /// <summary>
    /// All image settings must survive the copy. A fill of 0.3 passes exactly one corner, so the
    /// fan has four vertices: the centre, the start, that corner and the end.
    /// </summary>
    [Fact]
    public void Clone_renders_like_its_template()
    {
        var template = fixture.World.CreateTemplate("template");
        var image = template.Add<Image>();
        image.Sprite = sprite;
        image.ImageType = ImageType.Filled;
        image.FillMethod = FillMethod.Radial360;
        image.FillOrigin = 2;
        image.FillAmount = 0.3f;
        image.FillClockwise = false;
        image.Color = new Color(1, 0.5f, 0);

        var copy = template.Copy(fixture.Canvas.Transform);
        var batch = Assert.Single(fixture.Draw().Batches);
        // The first vertex is the centre of the fan, which lies at the centre of the canvas.
        Assert.Equal(new Vector2(50, 100), batch.Vertices[0].Position.Xy());
        Assert.Equal(4, batch.Vertices.Length);

        // The copy is independent of its template, so its type is set separately. FillCenter is
        // turned off only on the template, so just the later copy loses its centre tiles and has
        // fewer vertices.
        copy.Get<Image>()!.ImageType = image.ImageType = ImageType.Tiled;
        image.FillCenter = false;
        var edge = template.Copy(fixture.Canvas.Transform).Get<Image>()!;
        fixture.Draw();
        Assert.True(edge.Geometry.Vertices.Length < copy.Get<Image>()!.Geometry.Vertices.Length);
    }

    /// <summary>
    /// One quad per tile would mean 100,000 x 100,000 quads. The generator must limit this to
    /// 12,500 quads of four vertices, yet still draw something.
    /// </summary>
    [Fact]
    public void Tiny_tiled_sprite_generates_a_bounded_number_of_quads()
    {
        var image = fixture.AddImage(1, size: 100_000);
        image.Sprite = new Sprite(new Texture2D(1, 1), new Rect(0, 0, 1, 1), default);
        image.ImageType = ImageType.Tiled;
        Assert.InRange(fixture.Draw().Vertices.Count(), 4, 50_000);
    }

    [Fact]
    public void Transparent_images_are_skipped_and_native_size_is_the_sprite_size()
    {
        var image = fixture.AddImage(1);
        // Stretched anchors add the canvas size of 100 x 200 to the size delta of 10. Without a
        // sprite SetNativeSize changes nothing. With one the final size is that of the sprite,
        // whatever the anchors were.
        image.Transform.Rect!.AnchorMin = Vector2.Zero;
        image.Transform.Rect.AnchorMax = Vector2.One;
        image.SetNativeSize();
        Assert.Equal(new Vector2(110, 210), image.Transform.Rect.Size);
        image.Sprite = sprite;
        image.SetNativeSize();
        Assert.Equal(new Vector2(16, 10), image.Transform.Rect.Size);
        // An image with zero alpha produces no batch at all.
        image.Color = image.Color.WithAlpha(0);
        Assert.Empty(fixture.Draw().Batches);
    }

    [Fact]
    public void Raw_images_and_meshes_draw_their_assigned_content()
    {
        var raw = fixture.World.Create("raw", fixture.Canvas.Transform).Add<RawImage>();
        raw.Texture = new RenderTexture(4, 4);
        // The rectangle starts at (0, 0.5) and is 2 x 0.5 large, so the top right corner, vertex
        // 1, gets (2, 1). Coordinates above 1 are passed on unchanged.
        raw.Uv = new Rect(0, 0.5f, 2, 0.5f);
        raw.Color = Color.White.WithAlpha(0.5f);

        var shape = fixture.World.Create("mesh", fixture.Canvas.Transform).Add<MeshGraphic>();
        var mesh = new Mesh { Vertices = [new(0, 0, 0), new(0, 9, 0), new(9, 9, 0)], Uv = [new(0, 0), new(0, 1), new(1, 1)] };
        mesh.Submeshes.Add([0, 1, 2]);
        shape.Mesh = mesh;

        var batches = fixture.Draw().Batches;
        var corner = batches[0].Vertices[1];
        Assert.Equal((raw.Texture, new Vector2(2, 1), 128), (batches[0].Texture, corner.Uv, corner.Color.A));
        // Mesh positions are relative to the object at the canvas centre: (50, 100) + (9, 9).
        Assert.Equal((null, new Vector2(59, 109)), (batches[1].Texture, batches[1].Vertices[2].Position.Xy()));
        // An empty mesh adds no batch, so only the raw image remains.
        shape.Mesh = new Mesh();
        Assert.Single(fixture.Draw().Batches);
    }
}
