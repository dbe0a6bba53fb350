using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The rectangle of a 2D node. Its anchors are shares of the parent's rectangle; its position is the way from there to its
/// pivot, its size the parent's size between the anchors plus <see cref="SizeDelta"/>. Below a plain node the parent's size is zero.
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
            sizeDelta -= change;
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
            sizeDelta += change;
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

    /// <summary>The point between the anchors at the pivot's share, in the parent's space.</summary>
    Vector2 Reference() => parentSize * (anchorMin + ((anchorMax - anchorMin) * pivot) - parentPivot);

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field.Equals(value)) return;
        field = value;
        node.Moved();
    }
}
