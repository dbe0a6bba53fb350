using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>Rects on a canvas of 100 x 200 pixels.</summary>
public sealed class RectTests : IDisposable
{
    readonly Easel easel = new();
    readonly RectNode rect;

    public RectTests() => rect = easel.World.Create("rect", easel.Canvas.Transform).Transform.MakeRect();

    Transform Node => easel.Canvas.Transform.Children[0];

    public void Dispose() => easel.Dispose();

    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"expected {expected}, got {actual}");

    [Theory]
    // Anchors at a point: the numbers are place and size.
    [InlineData("0 0  0 0", "0 0", "7 8", "20 10", "7 8 20 10")]
    [InlineData("1 1  1 1", "1 1", "-7 -8", "20 10", "73 182 20 10")]
    [InlineData("0.5 0  0.5 0", "0.5 0.5", "0 9", "20 10", "40 4 20 10")]
    [InlineData("0.25 0.5  0.25 0.5", "0 1", "0 0", "20 10", "25 90 20 10")]
    // Stretched anchors: the size is what they span and the size delta more, the reference point lies at the pivot's share.
    [InlineData("0 0  1 1", "0.5 0.5", "0 0", "0 0", "0 0 100 200")]
    [InlineData("0 0  1 1", "0 0", "5 5", "-10 -20", "5 5 90 180")]
    [InlineData("0 0.2  1 0.2", "0.5 0.5", "0 0", "-20 10", "10 35 80 10")]
    [InlineData("0.5 0  1 0.5", "1 0.5", "0 0", "0 0", "50 0 50 100")]
    public void A_rect_lies_where_its_numbers_say(string anchors, string pivot, string position, string sizeDelta, string area)
    {
        Set(anchors, pivot, position, sizeDelta);
        var expected = Numbers(area);
        Near(new Vector2(expected[0], expected[1]), Node.ToWorldPoint(new Vector3(rect.Area.Min, 0)).Xy());
        Near(new Vector2(expected[2], expected[3]), rect.Size);

        // A place in the world is kept by any anchors and pivot, and so are its edges.
        Node.Position = new Vector3(33, 44, 5);
        Near(new Vector2(33, 44), Node.Position.Xy());
        (rect.OffsetMin, rect.OffsetMax) = (new Vector2(1, 2), new Vector2(30, 40));
        Near(new Vector2(1, 2), rect.OffsetMin);
        Near(new Vector2(30, 40), rect.OffsetMax);
        var spanned = (rect.AnchorMax - rect.AnchorMin) * new Vector2(100, 200);
        Near(spanned + new Vector2(29, 38), rect.Size);
        rect.SetWidth(12);
        rect.SetHeight(13);
        Near(new Vector2(12, 13), rect.Size);
        Assert.Equal(5, Node.Position.Z);
    }

    [Fact]
    public void Other_anchors_or_another_pivot_leave_the_numbers()
    {
        Set("0 0  0 0", "0 0", "7 8", "20 10");
        rect.AnchorMax = Vector2.One;
        rect.Pivot = new Vector2(0.5f);
        Assert.Equal((new Vector2(7, 8), new Vector2(20, 10)), (rect.Position, rect.SizeDelta));
        Assert.Equal(new Vector2(120, 210), rect.Size);
        Near(new Vector2(57, 108), Node.Position.Xy());
    }

    [Fact]
    public void Another_parent_keeps_the_place_in_the_world_or_the_numbers()
    {
        Set("1 1  1 1", "0 0", "-30 -40", "20 10");
        var plain = easel.World.Create("plain", easel.Canvas.Transform).Transform;
        plain.Position = new Vector3(5, 6, 0);
        Node.SetParent(plain);
        Near(new Vector2(70, 160), plain.Children[0].Position.Xy());
        Near(new Vector2(65, 154), rect.Position);
        plain.Children[0].SetParent(easel.Canvas.Transform, keepPlace: false);
        Near(new Vector2(165, 354), easel.Canvas.Transform.Children[1].Position.Xy());
    }

    [Theory]
    [InlineData(0, 30, 40, 10, 10)]
    [InlineData(90, 30, 40, 10, -10)]
    [InlineData(0, 20, 30, 0, 0)]
    public void A_point_of_the_screen_is_found_on_a_turned_rect(float angle, float x, float y, float localX, float localY)
    {
        Set("0 0  0 0", "0.5 0.5", "20 30", "20 10");
        Node.LocalEuler = new Vector3(0, 0, angle);
        Near(new Vector2(localX, localY), rect.FromScreen(new Vector2(x, y), easel.Camera));
    }

    [Fact]
    public void A_flat_node_keeps_what_lies_in_its_plane()
    {
        Set("0 0  0 0", "0.5 0.5", "20 30", "20 10");
        Node.LocalScale = new Vector3(2, 2, 0);
        var child = easel.World.Create("child", Node).Transform;
        child.Position = new Vector3(40, 50, 7);
        Near(new Vector2(40, 50), child.Position.Xy());
        Near(new Vector2(10, 10), rect.FromScreen(new Vector2(40, 50), easel.Camera));
    }

    [Fact]
    public void A_point_of_the_screen_is_found_in_perspective_too()
    {
        var camera = easel.World.Create("eye").Add<Camera>();
        (camera.FieldOfView, camera.Viewport) = (90, new Rect(0.5f, 0, 0.5f, 1));
        var sign = easel.World.Create("sign").Transform;
        sign.Position = new Vector3(0, 0, 10);
        // The upper edge of the picture is seen 45 degrees above its centre, which lies at (75, 100).
        Near(new Vector2(0, 10), sign.MakeRect().FromScreen(new Vector2(75, 200), camera));
    }

    void Set(string anchors, string pivot, string position, string sizeDelta)
    {
        var corners = Numbers(anchors);
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2(corners[0], corners[1]), new Vector2(corners[2], corners[3]));
        (rect.Pivot, rect.Position, rect.SizeDelta) = (Pair(pivot), Pair(position), Pair(sizeDelta));
    }

    static Vector2 Pair(string text) => new(Numbers(text));

    static float[] Numbers(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(float.Parse)];
}
