/*
 * Checks how a rect turns anchors, pivot, position and size delta into an area, and how it maps
 * screen points back to local ones. The constructor puts a single rect on the canvas, and Set
 * fills in its layout from short number strings. xUnit creates a new instance for each case, so
 * the changes one case makes to the rect don't reach the next.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>Rects on a canvas of 100 x 200 pixels.</summary>
public sealed class RectTests : IDisposable
{
    readonly CanvasStage fixture = new();
    readonly RectNode rect;

    public RectTests() => rect = fixture.World.Create("rect", fixture.Canvas.Transform).Transform.MakeRect();

    /// <summary>
    /// Looked up on each use, so it means the rect only while that is the canvas's first child.
    /// After a reparenting it can name another node.
    /// </summary>
    Transform Node => fixture.Canvas.Transform.Children[0];

    public void Dispose() => fixture.Dispose();

    /// <summary>
    /// Area lists the lower left corner in world space, then the size. Second row: the anchor is at
    /// (100, 200), the position puts the pivot at (93, 192), and a pivot of 1 1 puts the corner a
    /// full size lower, at (73, 182). Seventh row: the span is 100 x 0 at height 40, so the size is
    /// 80 x 10 and the corner is (50 - 40, 40 - 5).
    /// </summary>
    [Theory]
    // Anchors at one point: the values are position and size.
    [InlineData("0 0  0 0", "0 0", "7 8", "20 10", "7 8 20 10")]
    [InlineData("1 1  1 1", "1 1", "-7 -8", "20 10", "73 182 20 10")]
    [InlineData("0.5 0  0.5 0", "0.5 0.5", "0 9", "20 10", "40 4 20 10")]
    [InlineData("0.25 0.5  0.25 0.5", "0 1", "0 0", "20 10", "25 90 20 10")]
    // Stretched anchors: size is the anchor span plus the size delta; the pivot sets the reference point in the span.
    [InlineData("0 0  1 1", "0.5 0.5", "0 0", "0 0", "0 0 100 200")]
    [InlineData("0 0  1 1", "0 0", "5 5", "-10 -20", "5 5 90 180")]
    [InlineData("0 0.2  1 0.2", "0.5 0.5", "0 0", "-20 10", "10 35 80 10")]
    [InlineData("0.5 0  1 0.5", "1 0.5", "0 0", "0 0", "50 0 50 100")]
    public void Rect_is_laid_out_from_anchors_pivot_position_and_size(
        string anchors, string pivot, string position, string sizeDelta, string area)
    {
        Set(anchors, pivot, position, sizeDelta);
        var expected = Numbers(area);
        // Area is relative to the pivot, hence the conversion to world space.
        VectorAssert.Near(new Vector2(expected[0], expected[1]), Node.ToWorldPoint(new Vector3(rect.Area.Min, 0)).Xy());
        VectorAssert.Near(new Vector2(expected[2], expected[3]), rect.Size);

        // Setting the world position works with any anchors and pivot, and keeps the edges.
        Node.Position = new Vector3(33, 44, 5);
        VectorAssert.Near(new Vector2(33, 44), Node.Position.Xy());
        rect.OffsetMin = new Vector2(1, 2);
        rect.OffsetMax = new Vector2(30, 40);
        VectorAssert.Near(new Vector2(1, 2), rect.OffsetMin);
        VectorAssert.Near(new Vector2(30, 40), rect.OffsetMax);
        // Offsets are measured from the anchors, so the size is the span plus (30 - 1, 40 - 2).
        // With anchors 0.5 0 and 1 0.5 that is (50 + 29, 100 + 38).
        var spanned = (rect.AnchorMax - rect.AnchorMin) * new Vector2(100, 200);
        VectorAssert.Near(spanned + new Vector2(29, 38), rect.Size);
        rect.SetWidth(12);
        rect.SetHeight(13);
        VectorAssert.Near(new Vector2(12, 13), rect.Size);
        // None of the two-dimensional setters above may touch the depth.
        Assert.Equal(5, Node.Position.Z);
    }

    [Fact]
    public void Changing_anchors_or_pivot_keeps_position_and_size_values()
    {
        Set("0 0  0 0", "0 0", "7 8", "20 10");
        // The anchors now span the whole canvas, so the unchanged size delta gives (100 + 20, 200
        // + 10). The centred pivot is measured from (50, 100), which puts the node at (57, 108).
        rect.AnchorMax = Vector2.One;
        rect.Pivot = new Vector2(0.5f);
        Assert.Equal((new Vector2(7, 8), new Vector2(20, 10)), (rect.Position, rect.SizeDelta));
        Assert.Equal(new Vector2(120, 210), rect.Size);
        VectorAssert.Near(new Vector2(57, 108), Node.Position.Xy());
    }

    [Fact]
    public void Reparenting_keeps_either_the_world_position_or_the_local_values()
    {
        Set("1 1  1 1", "0 0", "-30 -40", "20 10");
        var plain = fixture.World.Create("plain", fixture.Canvas.Transform).Transform;
        plain.Position = new Vector3(5, 6, 0);
        // The rect leaves the canvas here and plain becomes its first child, so Node no longer
        // means the rect and the lines below go through plain.Children. Keeping the world point
        // (70, 160) under a parent at (5, 6) turns the position into (65, 154).
        Node.SetParent(plain);
        VectorAssert.Near(new Vector2(70, 160), plain.Children[0].Position.Xy());
        VectorAssert.Near(new Vector2(65, 154), rect.Position);
        // Now the local values stay, and the anchor is the canvas corner again: (100 + 65, 200 +
        // 154).
        plain.Children[0].SetParent(fixture.Canvas.Transform, keepWorldTransform: false);
        VectorAssert.Near(new Vector2(165, 354), fixture.Canvas.Transform.Children[1].Position.Xy());
    }

    [Theory]
    [InlineData(0, 30, 40, 10, 10)]
    [InlineData(90, 30, 40, 10, -10)]
    [InlineData(0, 20, 30, 0, 0)]
    public void Screen_point_maps_onto_a_rotated_rect(float angle, float x, float y, float localX, float localY)
    {
        // The pivot lies at (20, 30), so the point (30, 40) is (10, 10) away from it. Turning the
        // rect by 90 degrees turns that offset back by the same angle, to (10, -10).
        Set("0 0  0 0", "0.5 0.5", "20 30", "20 10");
        Node.LocalEuler = new Vector3(0, 0, angle);
        VectorAssert.Near(new Vector2(localX, localY), rect.ScreenToLocal(new Vector2(x, y), fixture.Camera));
    }

    [Fact]
    public void Node_with_zero_z_scale_still_converts_points_in_its_plane()
    {
        Set("0 0  0 0", "0.5 0.5", "20 30", "20 10");
        // A scale of zero on one axis makes the node's matrix impossible to invert, so conversions
        // need another way for X and Y. The point is (20, 20) from the pivot, and halving it for
        // the scale gives (10, 10).
        Node.LocalScale = new Vector3(2, 2, 0);
        var child = fixture.World.Create("child", Node).Transform;
        child.Position = new Vector3(40, 50, 7);
        VectorAssert.Near(new Vector2(40, 50), child.Position.Xy());
        VectorAssert.Near(new Vector2(10, 10), rect.ScreenToLocal(new Vector2(40, 50), fixture.Camera));
    }

    [Fact]
    public void Screen_point_maps_onto_a_rect_with_a_perspective_camera()
    {
        var camera = fixture.World.Create("eye").Add<Camera>();
        camera.FieldOfView = 90;
        // The view covers the right half of the screen, 50 to 100 across. At a distance of 10, 45
        // degrees upwards reaches a height of 10.
        camera.Viewport = new Rect(0.5f, 0, 0.5f, 1);
        var sign = fixture.World.Create("sign").Transform;
        sign.Position = new Vector3(0, 0, 10);
        // The top edge of the view is 45 degrees above its centre, which is at (75, 100).
        VectorAssert.Near(new Vector2(0, 10), sign.MakeRect().ScreenToLocal(new Vector2(75, 200), camera));
    }

    /// <summary>
    /// Anchors holds the minimum corner and then the maximum corner; the other strings hold one
    /// pair each.
    /// </summary>
    void Set(string anchors, string pivot, string position, string sizeDelta)
    {
        var corners = Numbers(anchors);
        rect.AnchorMin = new Vector2(corners[0], corners[1]);
        rect.AnchorMax = new Vector2(corners[2], corners[3]);
        rect.Pivot = Pair(pivot);
        rect.Position = Pair(position);
        rect.SizeDelta = Pair(sizeDelta);
    }

    static Vector2 Pair(string text) => new(Numbers(text));

    /// <summary>
    /// Dropping empty entries allows the double space that separates the two anchor corners.
    /// </summary>
    static float[] Numbers(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(float.Parse)];
}
