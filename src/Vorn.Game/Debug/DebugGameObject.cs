using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Debugging aid: records an object's recent positions and lets a developer move it from the debugger.</summary>
public sealed class DebugGameObject : Component
{
    const int HistoryLength = 10;

    /// <summary>Set in the debugger before calling SetPosition or SetLocalPosition.</summary>
    public Vector3 toSetPostion { get; set; } // sic

    /// <summary>Recent positions, oldest first, without consecutive duplicates.</summary>
    public List<Vector3> positionList { get; } = [];
    public List<Vector3> localPositionList { get; } = [];
    public List<Vector2> sizeDetalList { get; } = []; // sic

    public void SetPosition() => Transform.Position = toSetPostion;

    public void SetLocalPosition() => Transform.LocalPosition = toSetPostion;

    protected override void OnUpdate()
    {
        Record(positionList, Transform.Position);
        Record(localPositionList, Transform.LocalPosition);
        if (Transform.Rect is { } rect) Record(sizeDetalList, rect.SizeDelta);
    }

    static void Record<T>(List<T> values, T current) where T : struct
    {
        if (values.Count > 0 && values[^1].Equals(current)) return;
        values.Add(current);
        if (values.Count > HistoryLength) values.RemoveAt(0);
    }
}
