/*
 * Checks which canvases and graphics are drawn, in what order and by which camera, and when
 * components hear about a changed parent canvas. The fixture supplies a 100 x 200 stage with one
 * canvas. DrawOrder steps a frame, records the batches and lists the image numbers, which are
 * stored in the red channel. Nested canvases, cameras and custom layers are added per test.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class CanvasTests : IDisposable
{
    readonly CanvasStage fixture = new();

    public void Dispose() => fixture.Dispose();

    /// <summary>
    /// A parent is drawn before its children, and siblings follow their index, so the order is that
    /// of a depth-first walk.
    /// </summary>
    [Fact]
    public void Graphics_are_drawn_in_hierarchy_order()
    {
        var one = fixture.AddImage(1);
        var two = fixture.AddImage(2, parent: one);
        fixture.AddImage(3);
        fixture.AddImage(4, parent: two);
        Assert.Equal("1 2 4 3", fixture.DrawOrder());

        // An index past the end moves the object to the last place among its siblings, and its
        // children move with it.
        one.Transform.SiblingIndex = 900;
        Assert.Equal("3 1 2 4", fixture.DrawOrder());
        // Disabling the component hides only its own graphic, so child 4 is still drawn.
        // Deactivating the object below hides the whole branch.
        two.Enabled = false;
        Assert.Equal("3 1 4", fixture.DrawOrder());
        one.Object.Active = false;
        Assert.Equal("3", fixture.DrawOrder());
        one.Object.Active = two.Enabled = true;
        // Without a canvas above them, 2 and its child 4 are not drawn, although both are enabled
        // again.
        two.Transform.SetParent(null);
        Assert.Equal("3 1", fixture.DrawOrder());
        two.Transform.SetParent(fixture.Canvas.Transform);
        two.Transform.SiblingIndex = 0;
        Assert.Equal("2 4 3 1", fixture.DrawOrder());
        two.Object.DestroyNow();
        Assert.Equal("3 1", fixture.DrawOrder());
    }

    [Fact]
    public void Canvases_and_effects_are_drawn_by_their_sorting_order()
    {
        var high = fixture.AddCanvas("high", 20);
        var middle = fixture.AddCanvas("middle", 10);
        var inner = fixture.AddCanvas("inner", 15, fixture.Canvas.Transform);
        // Without OverridesSorting a nested canvas ignores its order of 99 and is drawn at its
        // place in the parent, so 4 comes before 5.
        var merged = fixture.AddCanvas("merged", 99, fixture.Canvas.Transform);
        inner.OverridesSorting = true;
        fixture.AddImage(1, parent: high);
        fixture.AddImage(2, parent: middle);
        fixture.AddImage(3, parent: inner);
        fixture.AddImage(4, parent: merged);
        fixture.AddImage(5);
        var effect = new Effect(fixture.Camera) { SortingOrder = 10 };
        fixture.Stage.App.Canvases.Add(effect);
        // The orders are 0 for 4 and 5, 10 for both 2 and the effect, 15 for 3 and 20 for 1.
        Assert.Equal("4 5 2 200 3 1", fixture.DrawOrder());

        effect.SortingOrder = 9;
        middle.SortingOrder = 30;
        Assert.Equal("4 5 200 3 1 2", fixture.DrawOrder());
        // Now 3 takes its place in the hierarchy, ahead of 5, and the images of the disabled
        // nested canvas disappear.
        inner.OverridesSorting = false;
        merged.Enabled = false;
        Assert.Equal("3 5 200 1 2", fixture.DrawOrder());
        inner.OverridesSorting = merged.Enabled = true;
        // Disabling the outer canvas also hides nested canvases that sort themselves, but their
        // objects stay active.
        fixture.Canvas.Enabled = false;
        Assert.Equal("200 1 2", fixture.DrawOrder());
        Assert.True(merged.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Canvas_is_drawn_only_by_its_own_camera()
    {
        var other = fixture.World.Create("other").Add<Camera>();
        fixture.AddImage(1, x: 7);
        Assert.Empty(fixture.Draw(other).Batches);
        fixture.Canvas.Camera = other;
        Assert.Empty(fixture.Draw().Batches);
        // A quad ends with its bottom left corner, which is where AddImage places the image.
        Assert.Equal(new Vector2(7, 0), fixture.Draw(other).Vertices.Last().Position.Xy());
        // Once its camera is destroyed, the canvas is drawn in the pass that has no camera.
        other.Object.DestroyNow();
        var painter = new RecordingPainter();
        fixture.Stage.App.Canvases.Draw(null, painter);
        Assert.Single(painter.Batches);
    }

    [Fact]
    public void Canvas_fills_the_screen_unless_nested()
    {
        var (rect, transform) = (fixture.Canvas.Transform.Rect!, fixture.Canvas.Transform);
        // The canvas is centred on the camera at (50, 100) and placed 100 units in front of it.
        fixture.Canvas.PlaneDistance = 100;
        Assert.Equal((new Vector2(100, 200), new Vector3(50, 100, 100)), (rect.Size, transform.Position));
        var outer = fixture.AddCanvas("outer");
        // The size set here has no visible effect until the canvas is nested. Destroying the outer
        // Canvas component makes this one a root again, and it fills the screen.
        rect.SizeDelta = new Vector2(30, 40);
        transform.SetParent(outer.Transform);
        Assert.Equal(new Vector2(30, 40), rect.Size);
        outer.DestroyNow();
        Assert.Equal(new Vector2(100, 200), rect.Size);

        // The inner canvas gets its size before its parent has a canvas, and the copy must still
        // keep that size.
        var template = fixture.World.CreateTemplate("template");
        var inner = fixture.AddCanvas("inner", parent: template.Transform).Transform;
        inner.Rect!.SizeDelta = new Vector2(5);
        template.Add<Canvas>();
        Assert.Equal(new Vector2(5), template.Copy().Transform.Children[0].Rect!.Size);
    }

    /// <summary>
    /// A component is told once, during the change itself, when its nearest enabled canvas becomes
    /// a different one. Moves within the same canvas, repeated assignments and disabled components
    /// cause no call.
    /// </summary>
    [Fact]
    public void Components_are_notified_immediately_when_a_parent_canvas_changes()
    {
        var canvas = fixture.Canvas;
        var branch = fixture.World.Create("branch", canvas.Transform);
        var leaf = fixture.World.Create("leaf", branch.Transform).Add<Listener>();
        var silent = fixture.World.Create("silent", branch.Transform).Add<Listener>();
        silent.Enabled = false;

        // Resets the counter first, so each expectation covers a single change.
        void Expect(int calls, Action change)
        {
            leaf.Calls = 0;
            change();
            Assert.Equal(calls, leaf.Calls);
        }

        Expect(1, () => canvas.Enabled = false);
        Expect(0, () => canvas.Enabled = false);
        Expect(1, () => canvas.Enabled = true);
        Expect(0, () => branch.Transform.SiblingIndex = 5);
        Expect(0, () => branch.Transform.SetParent(fixture.World.Create("plain", canvas.Transform).Transform));
        var other = fixture.AddCanvas("other");
        Expect(1, () => branch.Transform.SetParent(other.Transform));
        Expect(1, () => branch.Transform.SetParent(null));
        Expect(1, () => branch.Add<Canvas>());
        Expect(1, () => branch.Get<Canvas>()!.DestroyNow());
        // Components that are enabled or disabled with the canvas get OnEnabled or OnDisabled instead.
        branch.Transform.SetParent(canvas.Transform);
        Expect(0, () => canvas.Object.Active = false);
        Expect(0, () => canvas.Object.Active = true);
        // ToString turns the expression into a call, which a lambda without a result needs as its
        // body.
        Expect(0, () => leaf.Object.Copy(canvas.Transform).Get<Listener>()!.Calls.ToString());
        Expect(0, () => canvas.Object.DestroyNow());
        Assert.Equal(0, silent.Calls);
    }

    sealed class Listener : Component
    {
        [Saved] public int Calls;

        protected internal override void OnCanvasChanged() => Calls++;
    }

    /// <summary>
    /// A layer that is not a canvas. Its single vertex has 200 in the red channel, so DrawOrder
    /// lists it as "200".
    /// </summary>
    sealed class Effect(Camera viewer) : ICanvasLayer
    {
        public int SortingOrder { get; set; }

        public bool IsDrawnBy(Camera? camera) => camera == viewer;

        public void Draw(IPainter painter) =>
            painter.Draw([new Vertex(default, default, new Color32(200, 0, 0))], [], null, null, Matrix4x4.Identity);
    }
}
