using System.Numerics;

namespace Vorn.Server;

/// <summary>A walk along the corners of a path at a constant speed. Times are in seconds.</summary>
sealed class Route(Vector3 start, Vector3[] corners, float speed, double startTime)
{
    /// <summary>Returns the position at a time, and the index of the corner ahead: the number of corners after arrival.</summary>
    public (Vector3 Position, int Ahead) At(double time)
    {
        var (from, left) = (start, (float)(time - startTime) * speed);
        for (var i = 0; i < corners.Length; i++)
        {
            var length = from.DistanceTo(corners[i]);
            if (left < length) return (Vector3.Lerp(from, corners[i], left / length), i);
            from = corners[i];
            left -= length;
        }
        return (from, corners.Length);
    }

    public bool HasEnded(double time) => At(time).Ahead == corners.Length;

    /// <summary>Returns the corner ahead, or the last one after arrival.</summary>
    public Vector3 CornerAt(double time) => corners[Math.Min(At(time).Ahead, corners.Length - 1)];
}
