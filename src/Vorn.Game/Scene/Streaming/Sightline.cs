using System.Numerics;

namespace Vorn.Core;

/// <summary>The line from an actor's chest to the camera.</summary>
readonly record struct Sightline(Vector3 Chest, Vector3 ToCamera)
{
    const float ChestHeight = 1;

    /// <summary>Half the width of the body, in metres.</summary>
    const float Margin = 0.3f;

    /// <summary>In metres. Walls, rocks and the boughs of trees are narrower, and hide too little to matter.</summary>
    const float LeastWidth = 3.8f;

    public static Sightline Of(Vector3 actor, Vector3 camera)
    {
        var chest = actor + (Vector3.UnitY * ChestHeight);
        return new Sightline(chest, camera - chest);
    }

    /// <summary>Whether an object with these bounds may hide the actor.</summary>
    public bool IsBlockedBy((Vector3 Min, Vector3 Max) bounds)
    {
        var size = bounds.Max - bounds.Min;
        if (MathF.Min(size.X, size.Z) < LeastWidth) return false;
        var margin = new Vector3(Margin);
        var (a, b) = ((bounds.Min - margin - Chest) / ToCamera, (bounds.Max + margin - Chest) / ToCamera);
        var (enter, leave) = (Vector3.Min(a, b), Vector3.Max(a, b));
        var first = MathF.Max(enter.X, MathF.Max(enter.Y, enter.Z));
        var last = MathF.Min(leave.X, MathF.Min(leave.Y, leave.Z));
        return first <= last && first < 1 && last > 0;
    }
}
