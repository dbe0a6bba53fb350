using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class CanvasTests : IDisposable
{
    readonly Easel easel = new();

    public void Dispose() => easel.Dispose();

    [Fact]
    public void Graphics_lie_on_each_other_in_the_order_of_their_nodes()
    {
        var one = easel.AddImage(1);
        var two = easel.AddImage(2, parent: one);
        easel.AddImage(3);
        easel.AddImage(4, parent: two);
        Assert.Equal("1 2 4 3", easel.Order());

        one.Transform.SiblingIndex = 900;
        Assert.Equal("3 1 2 4", easel.Order());
        two.Enabled = false;
        Assert.Equal("3 1 4", easel.Order());
        one.Object.Active = false;
        Assert.Equal("3", easel.Order());
        one.Object.Active = two.Enabled = true;
        two.Transform.SetParent(null);
        Assert.Equal("3 1", easel.Order());
        two.Transform.SetParent(easel.Canvas.Transform);
        two.Transform.SiblingIndex = 0;
        Assert.Equal("2 4 3 1", easel.Order());
        two.Object.DestroyNow();
        Assert.Equal("3 1", easel.Order());
    }

    [Fact]
    public void Canvases_and_effects_are_drawn_by_their_sorting_order()
    {
        var high = easel.AddCanvas("high", 20);
        var middle = easel.AddCanvas("middle", 10);
        var inner = easel.AddCanvas("inner", 15, easel.Canvas.Transform);
        var merged = easel.AddCanvas("merged", 99, easel.Canvas.Transform);
        inner.OverridesSorting = true;
        easel.AddImage(1, parent: high);
        easel.AddImage(2, parent: middle);
        easel.AddImage(3, parent: inner);
        easel.AddImage(4, parent: merged);
        easel.AddImage(5);
        var effect = new Effect(easel.Camera) { SortingOrder = 10 };
        easel.Stage.App.Canvases.Add(effect);
        Assert.Equal("4 5 2 200 3 1", easel.Order());

        effect.SortingOrder = 9;
        middle.SortingOrder = 30;
        Assert.Equal("4 5 200 3 1 2", easel.Order());
        inner.OverridesSorting = false;
        merged.Enabled = false;
        Assert.Equal("3 5 200 1 2", easel.Order());
        inner.OverridesSorting = merged.Enabled = true;
        easel.Canvas.Enabled = false;
        Assert.Equal("200 1 2", easel.Order());
        Assert.True(merged.Object.ActiveInHierarchy);
    }

    [Fact]
    public void A_canvas_shows_through_its_own_camera_only()
    {
        var other = easel.World.Create("other").Add<Camera>();
        easel.AddImage(1, x: 7);
        Assert.Empty(easel.Draw(other).Batches);
        easel.Canvas.Camera = other;
        Assert.Empty(easel.Draw().Batches);
        Assert.Equal(new Vector2(7, 0), easel.Draw(other).Vertices.Last().Position.Xy());
        other.Object.DestroyNow();
        var painter = new RecordingPainter();
        easel.Stage.App.Canvases.Draw(null, painter);
        Assert.Single(painter.Batches);
    }

    [Fact]
    public void A_canvas_fills_the_screen_unless_it_lies_in_another()
    {
        var (rect, place) = (easel.Canvas.Transform.Rect!, easel.Canvas.Transform);
        easel.Canvas.PlaneDistance = 100;
        Assert.Equal((new Vector2(100, 200), new Vector3(50, 100, 100)), (rect.Size, place.Position));
        var outer = easel.AddCanvas("outer");
        rect.SizeDelta = new Vector2(30, 40);
        place.SetParent(outer.Transform);
        Assert.Equal(new Vector2(30, 40), rect.Size);
        outer.DestroyNow();
        Assert.Equal(new Vector2(100, 200), rect.Size);

        var template = easel.World.CreateTemplate("template");
        var inner = easel.AddCanvas("inner", parent: template.Transform).Transform;
        inner.Rect!.SizeDelta = new Vector2(5);
        template.Add<Canvas>();
        Assert.Equal(new Vector2(5), template.Copy().Transform.Children[0].Rect!.Size);
    }

    [Fact]
    public void Components_hear_at_once_when_the_canvases_above_them_change()
    {
        var canvas = easel.Canvas;
        var branch = easel.World.Create("branch", canvas.Transform);
        var leaf = easel.World.Create("leaf", branch.Transform).Add<Listener>();
        var silent = easel.World.Create("silent", branch.Transform).Add<Listener>();
        silent.Enabled = false;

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
        Expect(0, () => branch.Transform.SetParent(easel.World.Create("plain", canvas.Transform).Transform));
        var other = easel.AddCanvas("other");
        Expect(1, () => branch.Transform.SetParent(other.Transform));
        Expect(1, () => branch.Transform.SetParent(null));
        Expect(1, () => branch.Add<Canvas>());
        Expect(1, () => branch.Get<Canvas>()!.DestroyNow());
        // Those that are switched on or off with it have their own hooks for that.
        branch.Transform.SetParent(canvas.Transform);
        Expect(0, () => canvas.Object.Active = false);
        Expect(0, () => canvas.Object.Active = true);
        Expect(0, () => leaf.Object.Copy(canvas.Transform).Get<Listener>()!.Calls.ToString());
        Expect(0, () => canvas.Object.DestroyNow());
        Assert.Equal(0, silent.Calls);
    }

    sealed class Listener : Component
    {
        [Saved] public int Calls;

        protected internal override void OnCanvasChanged() => Calls++;
    }

    sealed class Effect(Camera viewer) : ICanvasLayer
    {
        public int SortingOrder { get; set; }

        public bool ShowsThrough(Camera? camera) => camera == viewer;

        public void Draw(IPainter painter) =>
            painter.Draw([new Vertex(default, default, new Color32(200, 0, 0))], [], null, null, Matrix4x4.Identity);
    }
}
