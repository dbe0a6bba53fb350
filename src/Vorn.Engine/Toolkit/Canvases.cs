using System.Numerics;

namespace Vorn.Engine;

/// <summary>All canvases of the 2D toolkit, and what is drawn between them.</summary>
sealed class Canvases
{
    readonly List<ICanvasLayer> layers = [];

    internal Canvases(App app)
    {
        MaskedMaterials = new MaskedMaterials(app);
        app.World.Reordered += OnReordered;
    }

    public MaskedMaterials MaskedMaterials { get; }

    public void Add(ICanvasLayer layer) => layers.Add(layer);

    public void Remove(ICanvasLayer layer) => layers.Remove(layer);

    /// <summary>The canvas of a node: its own, or the nearest one above it.</summary>
    public static Canvas? At(Transform? node)
    {
        for (; node != null; node = node.Parent)
        {
            if (node.Rect?.Canvas is { } canvas && canvas.Exists()) return canvas;
        }
        return null;
    }

    /// <summary>Other graphics than before are to be seen there, or in another order.</summary>
    public static void Rearrange(Transform? node) => At(node)?.Picture.Rearrange();

    /// <summary>Has all canvases from a node downwards find their places.</summary>
    public static void Settle(Transform node)
    {
        node.Rect?.Canvas?.Settle();
        for (var i = 0; i < node.Children.Count; i++) Settle(node.Children[i]);
    }

    /// <summary>Tells the running components from a node downwards that the canvases above them have changed.</summary>
    public static void Tell(Transform node)
    {
        var thing = node.Object;
        if (!thing.ActiveInHierarchy) return;
        for (var i = 0; i < thing.Components.Count; i++)
        {
            var component = thing.Components[i];
            if (component.Running) thing.App.Guard(component.OnCanvasChanged);
        }
        node.ForEachChild(Tell);
    }

    /// <summary>Another canvas, in front of that of the node, shows something at this point of the screen.</summary>
    public bool IsCovered(Transform node, Vector2 point)
    {
        var own = At(node)?.Picture;
        for (var i = layers.Count - 1; i >= 0; i--)
        {
            if (layers[i] is not Canvas { HasOwnPicture: true, Shown: true } canvas) continue;
            if (canvas.Picture == own) return false;
            if (canvas.Picture.Covers(point)) return true;
        }
        return false;
    }

    /// <summary>Step 7 of a frame: places of nodes are settled and changed graphics built anew.</summary>
    internal void Rebuild()
    {
        MaskedMaterials.Update();
        for (var i = 0; i < layers.Count; i++)
        {
            if (layers[i] is Canvas { HasOwnPicture: true, Shown: true } canvas) canvas.Picture.Refresh();
        }
        Sort();
    }

    /// <summary>Draws the canvases that show through this camera, lowest sorting order first.</summary>
    /// <param name="camera">Null, after the last camera, for those that have none.</param>
    internal void Draw(Camera? camera, IPainter painter)
    {
        for (var i = 0; i < layers.Count; i++)
        {
            if (layers[i].ShowsThrough(camera)) layers[i].Draw(painter);
        }
    }

    void OnReordered(Transform node, Transform? former)
    {
        var (before, after) = (At(former), At(node.Parent));
        before?.Picture.Rearrange();
        after?.Picture.Rearrange();
        // A branch without a former parent may be new: its canvases haven't seen each other yet.
        if (before != after || former == null) Settle(node);
        if (before != after && (node.Parent?.Object.ActiveInHierarchy ?? true)) Tell(node);
    }

    /// <summary>By insertion: from one frame to the next hardly anything changes, and equal ones keep their order.</summary>
    void Sort()
    {
        for (var i = 1; i < layers.Count; i++)
        {
            var layer = layers[i];
            var place = Place(layer);
            var to = i;
            for (; to > 0 && Place(layers[to - 1]) > place; to--) layers[to] = layers[to - 1];
            layers[to] = layer;
        }
    }

    static long Place(ICanvasLayer layer) => (2L * layer.SortingOrder) + (layer is Canvas ? 0 : 1);
}
