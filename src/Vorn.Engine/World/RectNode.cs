using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The rectangle of a UI node. Anchors are fractions of the parent's rectangle. The position is the offset from the
/// anchors to the pivot, and the size is the distance between the anchors plus <see cref="SizeDelta"/>. A parent without
/// a rectangle counts as having size zero.
/// </summary>
public sealed class RectNode
{
    readonly Transform node;
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f);
    Vector2 position, sizeDelta = new(100);
    Vector2 size, parentSize, parentPivot;
    Rect? overrideArea;

    internal RectNode(Transform node) => this.node = node;

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }

    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }

    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }

    /// <summary>The offset from the anchors' reference point to the pivot.</summary>
    public Vector2 Position { get => position; set => Set(ref position, value); }

    public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }

    /// <summary>The offset from the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => position - (sizeDelta * pivot);
        set
        {
            var change = value - OffsetMin;
            SizeDelta -= change;
            Position += change * (Vector2.One - pivot);
        }
    }

    /// <summary>The offset from the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => position + (sizeDelta * (Vector2.One - pivot));
        set
        {
            var change = value - OffsetMax;
            SizeDelta += change;
            Position += change * pivot;
        }
    }

    public Vector2 Size
    {
        get
        {
            _ = node.LocalToWorld;
            return size;
        }
    }

    /// <summary>The rectangle in local space, with the pivot at the origin.</summary>
    public Rect Area
    {
        get
        {
            var current = Size;
            return new Rect(-pivot.X * current.X, -pivot.Y * current.Y, current.X, current.Y);
        }
    }

    /// <summary>The rectangle in world space; valid only for an unrotated node.</summary>
    public Rect WorldArea
    {
        get
        {
            var (area, toWorld) = (Area, node.LocalToWorld);
            return Rect.Between(Vector2.Transform(area.Min, toWorld), Vector2.Transform(area.Max, toWorld));
        }
    }

    /// <summary>The canvas on the same object, if any.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>The cached canvas geometry that contains this object's graphics.</summary>
    internal CanvasBatcher? Batcher { get; set; }

    /// <summary>Sets the actual width, keeping the current anchors.</summary>
    public void SetWidth(float width)
    {
        _ = node.LocalToWorld;
        SizeDelta = sizeDelta with { X = width - (parentSize.X * (anchorMax.X - anchorMin.X)) };
    }

    /// <summary>Sets the actual height, keeping the current anchors.</summary>
    public void SetHeight(float height)
    {
        _ = node.LocalToWorld;
        SizeDelta = sizeDelta with { Y = height - (parentSize.Y * (anchorMax.Y - anchorMin.Y)) };
    }

    /// <summary>Projects a screen point, in pixels, through a camera onto the node's plane; returns local coordinates.</summary>
    public Vector2 ScreenToLocal(Vector2 point, Camera camera)
    {
        var screen = node.Object.App.Screen;
        var viewportPoint = ((point / new Vector2(screen.Width, screen.Height)) - camera.Viewport.Min) / camera.Viewport.Size;
        Matrix4x4.Invert(camera.ViewMatrix * camera.ProjectionMatrix, out var toWorld);
        var clip = (viewportPoint * 2) - Vector2.One;
        var (from, to) = (ClipToLocal(clip, -1, toWorld), ClipToLocal(clip, 1, toWorld));
        var depth = from.Z - to.Z;
        return (depth == 0 ? from : Vector3.Lerp(from, to, from.Z / depth)).Xy();
    }

    /// <summary>Overrides the computed rectangle, as a full-screen canvas does. Null removes the override.</summary>
    internal void SetOverride(Rect? area)
    {
        if (overrideArea == area) return;
        overrideArea = area;
        node.MarkStale();
    }

    /// <summary>Recomputes the size and returns the pivot's position in the parent's space.</summary>
    internal Vector2 Recalculate(RectNode? parent)
    {
        if (overrideArea is { } area)
        {
            size = area.Size;
            return area.At(pivot);
        }
        parentSize = parent?.size ?? Vector2.Zero;
        parentPivot = parent?.pivot ?? Vector2.Zero;
        size = (parentSize * (anchorMax - anchorMin)) + sizeDelta;
        return AnchorPoint() + position;
    }

    internal void SetFromLocalPosition(Vector2 local)
    {
        var parent = node.Parent?.Rect;
        parentSize = parent?.Size ?? Vector2.Zero;
        parentPivot = parent?.pivot ?? Vector2.Zero;
        position = local - AnchorPoint();
    }

    internal void CopyFrom(RectNode original)
    {
        anchorMin = original.anchorMin;
        anchorMax = original.anchorMax;
        pivot = original.pivot;
        position = original.position;
        sizeDelta = original.sizeDelta;
        node.MarkStale();
    }

    Vector3 ClipToLocal(Vector2 clip, float depth, in Matrix4x4 clipToWorld)
    {
        var point = Vector4.Transform(new Vector4(clip, depth, 1), clipToWorld);
        return node.ToLocalPoint(point.AsVector3() / point.W);
    }

    /// <summary>The point between the anchors, interpolated by the pivot, in the parent's space.</summary>
    Vector2 AnchorPoint() => parentSize * (anchorMin + ((anchorMax - anchorMin) * pivot) - parentPivot);

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field.Equals(value)) return;
        field = value;
        node.MarkStale();
    }
}
