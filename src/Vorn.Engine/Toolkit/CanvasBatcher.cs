using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Merges the graphics of one canvas into a few large world-space batches. The batches are cached until a graphic changes,
/// so redrawing a static canvas is almost free.
/// </summary>
sealed class CanvasBatcher(Canvas canvas)
{
    // Building a graphic may dirty others (a text moves its inline images). Changes left after this many rounds wait a frame.
    const int MaxRounds = 3;

    // In pixels. Graphics hidden by moving them further off screen than this are not built until they return.
    const float BuildMargin = 2000;

    readonly Geometry gathered = new();
    readonly List<Batch> batches = [];
    readonly Stack<Rect> clips = new();
    List<Part> parts = [], previousParts = [];
    bool changed = true, rearranged = true;

    enum Role
    {
        Content,
        OpensMask,
        ClosesMask,
    }

    /// <summary>Call when a graphic has moved or its appearance has changed.</summary>
    public void MarkDirty() => changed = true;

    /// <summary>Call when graphics were added, removed or reordered.</summary>
    public void MarkOrderDirty() => changed = rearranged = true;

    /// <summary>Whether the point was inside any graphic's bounds in the last frame.</summary>
    public bool Covers(Vector2 point) => parts.Exists(part =>
        part.Graphic is { Running: true, Bounds: { } area } graphic &&
            area.Transformed(graphic.Transform.LocalToWorld).Contains(point));

    public void Refresh()
    {
        if (!changed) return;
        var screen = new Rect(0, 0, canvas.App.Screen.Width, canvas.App.Screen.Height);
        var near = screen.Grown(BuildMargin);
        for (var round = 0; changed && round < MaxRounds; round++)
        {
            changed = false;
            if (rearranged) ListParts();
            foreach (var part in parts) part.Graphic.Build(near);
        }
        Gather(screen);
    }

    public void Draw(IPainter painter)
    {
        for (var i = 0; i < batches.Count; i++)
        {
            var batch = batches[i];
            // A graphic may still refer to a destroyed texture or material.
            if (batch.Texture is { IsDestroyed: true } || batch.Material is { IsDestroyed: true }) continue;
            var (vertexEnd, triangleEnd) = i + 1 < batches.Count
                ? (batches[i + 1].FirstVertex, batches[i + 1].FirstTriangle)
                : (gathered.Vertices.Length, gathered.Triangles.Length);
            painter.Draw(
                gathered.Vertices[batch.FirstVertex..vertexEnd], gathered.Triangles[batch.FirstTriangle..triangleEnd],
                batch.Material, batch.Texture, Matrix4x4.Identity);
        }
    }

    void ListParts()
    {
        rearranged = false;
        (parts, previousParts) = (previousParts, parts);
        parts.Clear();
        foreach (var part in previousParts)
        {
            var rect = part.Graphic.Transform.Rect!;
            if (rect.Batcher == this) rect.Batcher = null;
        }
        ListSubtree(canvas.Transform, masks: 0);
        foreach (var part in previousParts)
        {
            if (part.Graphic.Transform.Rect!.Batcher == null) part.Graphic.SetStencil(null);
        }
        previousParts.Clear();
    }

    void ListSubtree(Transform node, int masks)
    {
        if (!node.Object.ActiveInHierarchy) return;
        var inner = node.Rect?.Canvas;
        if (inner != null && inner != canvas && (inner.HasOwnBatcher || !inner.Running)) return;

        var mask = ListGraphics(node, ref masks);
        for (var i = 0; i < node.Children.Count; i++) ListSubtree(node.Children[i], masks);
        if (mask != null) parts.Add(new Part(mask, Role.ClosesMask));
    }

    /// <summary>Adds a node's graphics. Returns the graphic that masks the rest of the subtree, if any.</summary>
    Graphic? ListGraphics(Transform node, ref int masks)
    {
        if (node.Rect == null) return null;
        var mask = masks < Stencil.MaxDepth && node.Object.Get<Mask>() is { Running: true } found ? found : null;
        Graphic? opening = null;
        var components = node.Object.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not Graphic { Running: true } graphic) continue;
            node.Rect.Batcher = this;
            if (mask != null && opening == null)
            {
                graphic.SetStencil(Stencil.Opening(masks++, mask.ShowsGraphic));
                parts.Add(new Part(opening = graphic, Role.OpensMask));
                continue;
            }
            graphic.SetStencil(masks > 0 ? Stencil.Inside(masks) : null);
            parts.Add(new Part(graphic, Role.Content));
        }
        return opening;
    }

    void Gather(Rect screen)
    {
        gathered.Clear();
        batches.Clear();
        var clip = screen;
        foreach (var (graphic, role) in parts)
        {
            if (role == Role.ClosesMask) clip = clips.Pop();
            // Always read ToWorld: a transform reports its next move only if its matrix was read since the last one.
            var toWorld = graphic.Geometry.SnapToPixels(graphic.Transform.LocalToWorld);
            var bounds = graphic.Bounds?.Transformed(toWorld) ?? Areas.Nowhere;
            if (bounds.Overlaps(clip)) Append(graphic, role, toWorld);
            if (role != Role.OpensMask) continue;
            clips.Push(clip);
            clip = clip.Intersect(bounds);
        }
    }

    void Append(Graphic graphic, Role role, in Matrix4x4 toWorld)
    {
        var material = role == Role.ClosesMask ? graphic.ClosingMaterial : graphic.MaterialForRendering;
        var texture = graphic.MainTexture;
        if (batches.Count == 0 || batches[^1].Material != material || batches[^1].Texture != texture)
        {
            batches.Add(new Batch(material, texture, gathered.Vertices.Length, gathered.Triangles.Length));
        }
        gathered.Append(graphic.Geometry, toWorld, batches[^1].FirstVertex);
    }

    readonly record struct Part(Graphic Graphic, Role Role);

    /// <summary>A batch ends where the next one begins.</summary>
    readonly record struct Batch(Material? Material, Texture? Texture, int FirstVertex, int FirstTriangle);
}
