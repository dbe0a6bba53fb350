using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The rectangle of a 2D node. Its anchors are shares of the parent's rectangle; its position is the way from there to its
/// pivot, its size the parent's size between the anchors plus <see cref="SizeDelta"/>. Below a plain node the parent's size
/// is zero.
/// </summary>
public sealed class RectNode
{
    readonly Transform node;
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f);
    Vector2 position, sizeDelta = new(100);
    Vector2 size, parentSize, parentPivot;
    Rect? forced;

    internal RectNode(Transform node) => this.node = node;

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }

    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }

    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }

    /// <summary>From the anchors' reference point to the pivot.</summary>
    public Vector2 Position { get => position; set => Set(ref position, value); }

    public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }

    /// <summary>From the lower left anchor to the lower left corner.</summary>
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

    /// <summary>From the upper right anchor to the upper right corner.</summary>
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
            _ = node.ToWorld;
            return size;
        }
    }

    /// <summary>The rectangle in the node's own space, where its pivot is the origin.</summary>
    public Rect Area
    {
        get
        {
            var now = Size;
            return new Rect(-pivot.X * now.X, -pivot.Y * now.Y, now.X, now.Y);
        }
    }

    /// <summary>From the lower left to the upper right corner in the world, for a node that isn't turned.</summary>
    public Rect WorldArea
    {
        get
        {
            var (area, toWorld) = (Area, node.ToWorld);
            return Rect.Between(Vector2.Transform(area.Min, toWorld), Vector2.Transform(area.Max, toWorld));
        }
    }

    /// <summary>The canvas that its object carries.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>The picture in which the graphics of its object are drawn.</summary>
    internal CanvasPicture? Picture { get; set; }

    /// <summary>Gives it a width with its present anchors.</summary>
    public void SetWidth(float width)
    {
        _ = node.ToWorld;
        SizeDelta = sizeDelta with { X = width - (parentSize.X * (anchorMax.X - anchorMin.X)) };
    }

    /// <summary>Gives it a height with its present anchors.</summary>
    public void SetHeight(float height)
    {
        _ = node.ToWorld;
        SizeDelta = sizeDelta with { Y = height - (parentSize.Y * (anchorMax.Y - anchorMin.Y)) };
    }

    /// <summary>The point of the node's own plane that a camera shows at a point of the screen, in pixels.</summary>
    public Vector2 FromScreen(Vector2 point, Camera camera)
    {
        var screen = node.Object.App.Screen;
        var share = ((point / new Vector2(screen.Width, screen.Height)) - camera.Viewport.Min) / camera.Viewport.Size;
        Matrix4x4.Invert(camera.View * camera.ToClip, out var toWorld);
        var (from, to) = (Locate((share * 2) - Vector2.One, -1, toWorld), Locate((share * 2) - Vector2.One, 1, toWorld));
        var depth = from.Z - to.Z;
        return (depth == 0 ? from : Vector3.Lerp(from, to, from.Z / depth)).Xy();
    }

    /// <summary>Fixes size and place whatever the numbers say, as a canvas does that fills the screen; null frees it.</summary>
    internal void Force(Rect? area)
    {
        if (forced == area) return;
        forced = area;
        node.Moved();
    }

    /// <summary>Works out the size and answers where the pivot lies in the parent's space.</summary>
    internal Vector2 Settle(RectNode? parent)
    {
        if (forced is { } area)
        {
            size = area.Size;
            return area.At(pivot);
        }
        parentSize = parent?.size ?? Vector2.Zero;
        parentPivot = parent?.pivot ?? Vector2.Zero;
        size = (parentSize * (anchorMax - anchorMin)) + sizeDelta;
        return Reference() + position;
    }

    internal void TakePosition(Vector2 local)
    {
        var parent = node.Parent?.Rect;
        parentSize = parent?.Size ?? Vector2.Zero;
        parentPivot = parent?.pivot ?? Vector2.Zero;
        position = local - Reference();
    }

    internal void CopyFrom(RectNode original)
    {
        (anchorMin, anchorMax, pivot) = (original.anchorMin, original.anchorMax, original.pivot);
        (position, sizeDelta) = (original.position, original.sizeDelta);
        node.Moved();
    }

    Vector3 Locate(Vector2 clip, float depth, in Matrix4x4 clipToWorld)
    {
        var point = Vector4.Transform(new Vector4(clip, depth, 1), clipToWorld);
        return node.ToLocal(point.AsVector3() / point.W);
    }

    /// <summary>The point between the anchors at the pivot's share, in the parent's space.</summary>
    Vector2 Reference() => parentSize * (anchorMin + ((anchorMax - anchorMin) * pivot) - parentPivot);

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field.Equals(value)) return;
        field = value;
        node.Moved();
    }
}
