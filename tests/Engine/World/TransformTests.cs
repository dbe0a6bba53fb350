/*
 * Checks world and local values in a hierarchy, lookup by path, angle conversion and rect layout
 * under a parent. Each test builds a small tree, changes one node and reads the values that depend
 * on it, often on a descendant. Expected numbers are worked out by hand, so a change to scaling,
 * rotation or anchor rules shows up here.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class TransformTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void World_values_follow_changes_to_any_ancestor()
    {
        var parent = stage.World.Create("parent").Transform;
        var child = stage.World.Create("child", parent).Transform;
        child.LocalPosition = new Vector3(0, 0, 2);
        parent.Position = new Vector3(10, 0, 0);
        parent.Euler = new Vector3(0, 90, 0);
        parent.LocalScale = new Vector3(3);
        // The offset of 2 is scaled to 6 and turned from Z to X, then added to the parent's 10.
        VectorAssert.Near(new Vector3(16, 0, 0), child.Position);
        VectorAssert.Near(Vector3.UnitX, child.Forward);

        child.SetParent(null);
        VectorAssert.Near(new Vector3(16, 0, 0), child.LocalPosition);
        VectorAssert.Near(new Vector3(3), child.LocalScale);
        // The local values stay as they are, so this time the child moves in the world.
        child.SetParent(parent, keepWorldTransform: false);
        VectorAssert.Near(new Vector3(16, 0, 0), child.LocalPosition);
        child.Position = new Vector3(1, 2, 3);
        VectorAssert.Near(new Vector3(1, 2, 3), child.Position);
        // A node can't be placed below its own descendant, as that would close a loop.
        Assert.Throws<ArgumentException>(() => parent.SetParent(child));
    }

    [Fact]
    public void Find_by_path_starts_at_any_active_object_and_skips_inactive_ones()
    {
        var scene = stage.World.Create("scene").Transform;
        // Two houses share a name and the first holds only an inactive lamp. The search must
        // therefore go on to the second house instead of stopping at the first match.
        stage.World.Create("lamp", stage.World.Create("house", scene).Transform).Active = false;
        var lit = stage.World.Create("lamp", stage.World.Create("house", scene).Transform);
        Assert.Same(lit, stage.World.Find("scene/house/lamp"));
        Assert.Same(lit, stage.World.Find("house/lamp"));
        lit.Transform.Parent!.Object.Active = false;
        Assert.Null(stage.World.Find("house/lamp"));
        // Searching from a transform finds inactive objects too, unlike the world's search.
        Assert.NotNull(scene.Find("house/lamp"));
    }

    /// <summary>
    /// At a pitch of 90 or 270, yaw and roll turn about the same line and can't be told apart.
    /// Those cases use a roll of 0, and the whole turn is expected back as yaw.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(90, 37, 0)]
    [InlineData(270, 200, 0)]
    [InlineData(20, 300, 170)]
    [InlineData(340, 90, 359)]
    public void Euler_angles_round_trip(float pitch, float yaw, float roll)
    {
        var node = stage.World.Create("node").Transform;
        node.Euler = new Vector3(pitch, yaw, roll);
        var back = node.Euler;
        VectorAssert.Near(
            new Vector3(pitch, yaw, roll), new Vector3(MathF.Round(back.X, 2), MathF.Round(back.Y, 2), MathF.Round(back.Z, 2)));
        // Looking along the node's own axes reproduces its rotation.
        VectorAssert.Near(node.Forward, Vector3.Transform(Vector3.UnitZ, Rotation.Look(node.Forward, node.Up)));
        VectorAssert.Near(node.Right, Vector3.Transform(Vector3.UnitX, Rotation.Look(node.Forward, node.Up)));
    }

    [Fact]
    public void A_rect_follows_its_parent_by_its_anchors()
    {
        var screen = stage.World.Create("screen").Transform;
        screen.MakeRect().SetOverride(new Rect(0, 0, 720, 1280));
        var panel = stage.World.Create("panel", screen).Transform;
        var rect = panel.MakeRect();
        rect.AnchorMin = new Vector2(0, 1);
        rect.AnchorMax = new Vector2(1, 1);
        rect.Pivot = new Vector2(0.5f, 1);
        rect.SizeDelta = new Vector2(-20, 100);
        rect.Position = new Vector2(0, -30);
        // The anchors span 720 x 0 along the top edge, so the size is (720 - 20, 0 + 100). The
        // pivot is the middle of the panel's top, 30 below (360, 1280).
        Assert.Equal(new Vector2(700, 100), rect.Size);
        Assert.Equal(new Rect(-350, -100, 700, 100), rect.Area);
        VectorAssert.Near(new Vector3(360, 1250, 0), panel.Position);

        rect.SetWidth(500);
        // The width is stored relative to the span: 500 - 720. When the screen becomes 1000 wide,
        // the same value gives 780.
        Assert.Equal(-220, rect.SizeDelta.X);
        screen.Rect!.SetOverride(new Rect(0, 0, 1000, 500));
        Assert.Equal(new Vector2(780, 100), rect.Size);
        VectorAssert.Near(new Vector3(500, 470, 0), panel.Position);

        // Moving the lower left corner leaves the other one where it was: the right edge was at
        // 500 + 390, which is 110 short of 1000.
        rect.OffsetMin = new Vector2(5, -200);
        Assert.Equal((new Vector2(5, -200), new Vector2(-110, -30)), (rect.OffsetMin, rect.OffsetMax));
        // Local position counts from the centre of the screen, (500, 250), and not from the
        // anchors.
        panel.LocalPosition = new Vector3(1, 2, 3);
        VectorAssert.Near(new Vector3(501, 252, 3), panel.Position);
    }

    [Fact]
    public void Anchors_span_nothing_under_a_parent_without_a_rect()
    {
        var cell = stage.World.Create("cell").Transform;
        cell.Position = new Vector3(50, 60, 0);
        var rect = stage.World.Create("icon", cell).Transform.MakeRect();
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.Position = new Vector2(3, 4);
        rect.SizeDelta = new Vector2(30, 40);
        // With no span to add, the size equals the size delta, and the position counts from the
        // parent's origin: (50 + 3, 60 + 4).
        Assert.Equal(new Vector2(30, 40), rect.Size);
        VectorAssert.Near(new Vector3(53, 64, 0), cell.Children[0].Position);
    }
}
