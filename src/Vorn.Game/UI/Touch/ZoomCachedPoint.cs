using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>One of the two fingers that may zoom the map by moving apart or together.</summary>
public struct ZoomCachedPoint(int fingerID, Vector2 pos)
{
    bool isFingerIDBelongZoom;

    public static ZoomCachedPoint Null => default;

    public Vector2 Pos { readonly get => pos; set => pos = value; }

    /// <summary>A place that no finger holds. One at the screen's very corner counts as none.</summary>
    public readonly bool IsNULL => pos.Near(Vector2.Zero);

    public readonly bool IsThis(int fingerid) => fingerID == fingerid;

    public readonly bool IsForZoom() => isFingerIDBelongZoom;

    public void ActiveZoom(bool isActive) => isFingerIDBelongZoom = isActive;
}
