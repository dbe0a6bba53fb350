using System.Numerics;

namespace Vorn.UI;

/// <summary>Tracks up to two fingers that no panel has consumed, for pinch zoom.</summary>
sealed class PinchTracker
{
    readonly ZoomCachedPoint[] zoomPointArray = new ZoomCachedPoint[2];

    float Distance => Vector2.Distance(zoomPointArray[0].Pos, zoomPointArray[1].Pos);

    public bool HasTwoFingers => !zoomPointArray[0].IsNULL && !zoomPointArray[1].IsNULL;

    /// <summary>A third finger is ignored.</summary>
    public void Start(int finger, Vector2 pos)
    {
        var free = Array.FindIndex(zoomPointArray, static point => point.IsNULL);
        if (free >= 0) zoomPointArray[free] = new ZoomCachedPoint(finger, pos);
    }

    /// <summary>Returns the change in distance between the two fingers, in pixels.</summary>
    public float Move(int finger, Vector2 pos)
    {
        var isPinching = HasTwoFingers;
        var before = Distance;
        foreach (ref var point in zoomPointArray.AsSpan())
        {
            if (point.IsNULL) continue;
            // A lone finger is followed too, or the zoom would jump when a second one joins it.
            if (point.IsThis(finger)) point.Pos = pos;
            point.ActiveZoom(isPinching);
        }
        return isPinching ? Distance - before : 0;
    }

    public void Stop(int finger)
    {
        foreach (ref var point in zoomPointArray.AsSpan())
        {
            if (point.IsThis(finger)) point = ZoomCachedPoint.Null;
        }
    }

    /// <summary>True if the finger is part of a pinch, in which case touch areas ignore it.</summary>
    public bool IsPinchFinger(int finger)
    {
        foreach (var point in zoomPointArray)
        {
            if (!point.IsNULL && point.IsThis(finger) && point.IsForZoom()) return true;
        }
        return false;
    }
}
