using System.Numerics;

namespace Vorn.UI;

/// <summary>Follows up to two fingers that the interface has left to the scene.</summary>
sealed class PinchTracker
{
    readonly ZoomCachedPoint[] zoomPointArray = new ZoomCachedPoint[2];

    float Distance => Vector2.Distance(zoomPointArray[0].Pos, zoomPointArray[1].Pos);

    public bool HasTwo => !zoomPointArray[0].IsNULL && !zoomPointArray[1].IsNULL;

    /// <summary>A third finger is passed over.</summary>
    public void Start(int finger, Vector2 pos)
    {
        var free = Array.FindIndex(zoomPointArray, static point => point.IsNULL);
        if (free >= 0) zoomPointArray[free] = new ZoomCachedPoint(finger, pos);
    }

    /// <summary>Answers by how many pixels the two fingers have come apart.</summary>
    public float Move(int finger, Vector2 pos)
    {
        var zooms = HasTwo;
        var before = Distance;
        foreach (ref var point in zoomPointArray.AsSpan())
        {
            if (point.IsNULL) continue;
            if (zooms && point.IsThis(finger)) point.Pos = pos;
            point.ActiveZoom(zooms);
        }
        return zooms ? Distance - before : 0;
    }

    public void Stop(int finger)
    {
        foreach (ref var point in zoomPointArray.AsSpan())
        {
            if (point.IsThis(finger)) point = ZoomCachedPoint.Null;
        }
    }

    /// <summary>It zooms, so it touches nothing.</summary>
    public bool Has(int finger) =>
        Array.Exists(zoomPointArray, point => !point.IsNULL && point.IsThis(finger) && point.IsForZoom());
}
