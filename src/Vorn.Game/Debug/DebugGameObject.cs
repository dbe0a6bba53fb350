using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>For a developer's eyes: put on any object, it remembers where that has been of late, and moves it by hand.</summary>
public sealed class DebugGameObject : Component
{
    const int Kept = 10;

    /// <summary>Set in the debugger before one of the moves is called.</summary>
    public Vector3 toSetPostion { get; set; } // sic

    /// <summary>The last places that differ from the one before, oldest first.</summary>
    public List<Vector3> positionList { get; } = [];
    public List<Vector3> localPositionList { get; } = [];
    public List<Vector2> sizeDetalList { get; } = []; // sic

    public void SetPosition() => Transform.Position = toSetPostion;

    public void SetLocalPosition() => Transform.LocalPosition = toSetPostion;

    protected override void OnUpdate()
    {
        Remember(positionList, Transform.Position);
        Remember(localPositionList, Transform.LocalPosition);
        if (Transform.Rect is { } rect) Remember(sizeDetalList, rect.SizeDelta);
    }

    static void Remember<T>(List<T> values, T now) where T : struct
    {
        if (values.Count > 0 && values[^1].Equals(now)) return;
        values.Add(now);
        if (values.Count > Kept) values.RemoveAt(0);
    }
}
