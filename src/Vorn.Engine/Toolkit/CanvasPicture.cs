using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// What one canvas shows, gathered into few long batches of triangles in the world's space. They are kept until something
/// in it changes, so that drawing the same picture again costs next to nothing.
/// </summary>
sealed class CanvasPicture(Canvas canvas)
{
    // A graphic that is built may change others, as a text does with the pictures in it; what goes on longer waits a frame.
    const int MaxRounds = 3;

    // In pixels. What is hidden by moving it away lies farther off, and isn't built before it comes back.
    const float NearScreen = 2000;

    readonly Geometry gathered = new();
    readonly List<Batch> batches = [];
    readonly Stack<Rect> clips = new();
    List<Part> parts = [], formerParts = [];
    bool changed = true, rearranged = true;

    enum Role
    {
        Content,
        OpensMask,
        ClosesMask,
    }

    /// <summary>One of its graphics has moved or looks different.</summary>
    public void Change() => changed = true;

    /// <summary>It shows other graphics than before, or in another order.</summary>
    public void Rearrange() => changed = rearranged = true;

    /// <summary>Something is to be seen there, as of the last frame.</summary>
    public bool Covers(Vector2 point) => parts.Exists(part =>
        part.Graphic is { Running: true, Bounds: { } area } graphic && area.Placed(graphic.Transform.ToWorld).Contains(point));

    public void Refresh()
    {
        if (!changed) return;
        var screen = new Rect(0, 0, canvas.App.Screen.Width, canvas.App.Screen.Height);
        var near = screen.Grown(NearScreen);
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
            // Those who destroy a texture may leave a graphic behind that shows it.
            if (batch.Texture is { Gone: true } || batch.Material is { Gone: true }) continue;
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
        (parts, formerParts) = (formerParts, parts);
        parts.Clear();
        foreach (var part in formerParts)
        {
            var rect = part.Graphic.Transform.Rect!;
            if (rect.Picture == this) rect.Picture = null;
        }
        ListBelow(canvas.Transform, masks: 0);
        foreach (var part in formerParts)
        {
            if (part.Graphic.Transform.Rect!.Picture == null) part.Graphic.SetStencil(null);
        }
        formerParts.Clear();
    }

    void ListBelow(Transform node, int masks)
    {
        if (!node.Object.ActiveInHierarchy) return;
        var inner = node.Rect?.Canvas;
        if (inner != null && inner != canvas && (inner.HasOwnPicture || !inner.Running)) return;

        var mask = ListGraphics(node, ref masks);
        for (var i = 0; i < node.Children.Count; i++) ListBelow(node.Children[i], masks);
        if (mask != null) parts.Add(new Part(mask, Role.ClosesMask));
    }

    /// <summary>Answers the graphic that cuts off what follows on this node and below, if there is one.</summary>
    Graphic? ListGraphics(Transform node, ref int masks)
    {
        if (node.Rect == null) return null;
        var mask = masks < Stencil.MaxDepth && node.Object.Get<Mask>() is { Running: true } found ? found : null;
        Graphic? opening = null;
        var components = node.Object.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not Graphic { Running: true } graphic) continue;
            node.Rect.Picture = this;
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
            // Asked for in any case: a node tells of its next move only if its place was read after the last one.
            var toWorld = graphic.Geometry.SnapToPixels(graphic.Transform.ToWorld);
            var bounds = graphic.Bounds?.Placed(toWorld) ?? Areas.Nowhere;
            if (bounds.Overlaps(clip)) Append(graphic, role, toWorld);
            if (role != Role.OpensMask) continue;
            clips.Push(clip);
            clip = clip.Common(bounds);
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

    /// <summary>It ends where the next one begins.</summary>
    readonly record struct Batch(Material? Material, Texture? Texture, int FirstVertex, int FirstTriangle);
}
