using System.Numerics;

namespace Vorn.Engine;

/// <summary>Sorts, rebuilds and draws all canvases and the effect layers between them.</summary>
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

    /// <summary>Returns the canvas on the node or on its nearest ancestor.</summary>
    public static Canvas? At(Transform? node)
    {
        for (; node != null; node = node.Parent)
        {
            if (node.Rect?.Canvas is { } canvas && canvas.Exists()) return canvas;
        }
        return null;
    }

    /// <summary>Call when graphics on the node's canvas were added, removed or reordered.</summary>
    public static void MarkOrderDirty(Transform? node) => At(node)?.Batcher.MarkOrderDirty();

    /// <summary>Makes every canvas in the subtree find its parent canvas again.</summary>
    public static void UpdateHierarchy(Transform node)
    {
        node.Rect?.Canvas?.UpdateHierarchy();
        for (var i = 0; i < node.Children.Count; i++) UpdateHierarchy(node.Children[i]);
    }

    /// <summary>Calls OnCanvasChanged on the running components in the subtree.</summary>
    public static void NotifyCanvasChanged(Transform node)
    {
        var owner = node.Object;
        if (!owner.ActiveInHierarchy) return;
        for (var i = 0; i < owner.Components.Count; i++)
        {
            var component = owner.Components[i];
            if (component.Running) owner.App.Guard(component.OnCanvasChanged);
        }
        node.ForEachChild(NotifyCanvasChanged);
    }

    /// <summary>
    /// Whether the node can't be seen at this screen position: its canvas is hidden, a mask clips it, or a canvas on top of it
    /// has a graphic there.
    /// </summary>
    public bool IsObscured(Transform node, Vector2 point)
    {
        var own = At(node);
        if (own is { Shown: false } || Mask.Clips(node, point)) return true;
        for (var i = layers.Count - 1; i >= 0; i--)
        {
            if (layers[i] is not Canvas { HasOwnBatcher: true, Shown: true } canvas) continue;
            if (canvas.Batcher == own?.Batcher) return false;
            if (canvas.Batcher.Covers(point)) return true;
        }
        return false;
    }

    /// <summary>Called before rendering: rebuilds dirty graphics and batches, then sorts the layers.</summary>
    internal void Rebuild()
    {
        MaskedMaterials.Update();
        for (var i = 0; i < layers.Count; i++)
        {
            if (layers[i] is Canvas { HasOwnBatcher: true, Shown: true } canvas) canvas.Batcher.Refresh();
        }
        Sort();
    }

    internal bool HasLayers(Camera camera)
    {
        for (var i = 0; i < layers.Count; i++)
        {
            if (layers[i].IsDrawnBy(camera)) return true;
        }
        return false;
    }

    /// <summary>Draws the layers that belong to this camera, lowest sorting order first.</summary>
    /// <param name="camera">Null draws the layers without a camera; that call comes after the last camera.</param>
    internal void Draw(Camera? camera, IPainter painter)
    {
        for (var i = 0; i < layers.Count; i++)
        {
            if (layers[i].IsDrawnBy(camera)) layers[i].Draw(painter);
        }
    }

    void OnReordered(Transform node, Transform? former)
    {
        var (before, after) = (At(former), At(node.Parent));
        before?.Batcher.MarkOrderDirty();
        after?.Batcher.MarkOrderDirty();
        // A subtree with no former parent may be new, in which case its canvases are not linked yet.
        if (before != after || former == null) UpdateHierarchy(node);
        if (before != after && (node.Parent?.Object.ActiveInHierarchy ?? true)) NotifyCanvasChanged(node);
    }

    /// <summary>Insertion sort: it is stable, and the list is almost always sorted already.</summary>
    void Sort()
    {
        for (var i = 1; i < layers.Count; i++)
        {
            var layer = layers[i];
            var key = SortKey(layer);
            var to = i;
            for (; to > 0 && SortKey(layers[to - 1]) > key; to--) layers[to] = layers[to - 1];
            layers[to] = layer;
        }
    }

    static long SortKey(ICanvasLayer layer) => (2L * layer.SortingOrder) + (layer is Canvas ? 0 : 1);
}
