using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>One of the two fingers of a pinch zoom.</summary>
public struct ZoomCachedPoint(int fingerID, Vector2 pos)
{
    bool isFingerIDBelongZoom;

    public static ZoomCachedPoint Null => default;

    public Vector2 Pos { readonly get => pos; set => pos = value; }

    /// <summary>True for an empty slot. A finger at the screen origin also counts as empty.</summary>
    public readonly bool IsNULL => pos.Near(Vector2.Zero);

    public readonly bool IsThis(int id) => fingerID == id;

    public readonly bool IsForZoom() => isFingerIDBelongZoom;

    public void ActiveZoom(bool isActive) => isFingerIDBelongZoom = isActive;
}
