using System.Numerics;

namespace Vorn.Core;

public enum EAlarmType
{
    square,
    fan,
    circle,

    /// <summary>No shape.</summary>
    nune, // sic
}

/// <summary>Describes one area warning.</summary>
public struct ShowAlarmRequest
{
    public EAlarmType theAlarmType;

    /// <summary>Metres from <see cref="pos"/> to the near and the far edge.</summary>
    public float miniDis, maxDis;

    /// <summary>A rectangle's width in metres, or a fan's opening angle in degrees.</summary>
    public float width;

    /// <summary>Seconds until the warning is full.</summary>
    public float lastTime;

    public Vector3 pos, dir;

    /// <summary>The warning ends early if this actor can no longer strike; null for a warning that always runs out.</summary>
    internal Actor? caster;
}
