using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: something that an actor is told to do.</summary>
public interface IBaseMotionCommand
{
    float ClientTime { get; }
}

/// <summary>Stand-in.</summary>
public record struct StopMotionCommand(float ClientTime) : IBaseMotionCommand
{
    public Vector3 idlePos;
}

/// <summary>Stand-in.</summary>
public record struct TeleportMotionCommand(float ClientTime) : IBaseMotionCommand
{
    public Vector3 idlePos;
}
