using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

// Commands that place or move an actor. Positions are in world space; a zero position leaves the actor where it is.

public struct IdleMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 faceDir, idlePos;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Idle;
    public readonly float ClientTime => clientTime;

    internal static IdleMotionCommand InPlace(Actor actor) =>
        new(App.Current.Clock.Time) { faceDir = actor.ToFaceDir, idlePos = actor.Pos };
}

public struct MoveMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;

    /// <summary>The goal, relative to <see cref="basePos"/>.</summary>
    public Vector3 deltaPos;

    public Vector3 basePos;

    /// <summary>Called on arrival, unless another command has replaced this one.</summary>
    public BaseDelegate? callback;

    /// <inheritdoc cref="SkillIDMotionCommand.isForce"/>
    internal bool isForce;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Move;
    public readonly float ClientTime => clientTime;
}

/// <summary>A dash in the Move state.</summary>
public struct RushMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;

    /// <summary>The goal, relative to <see cref="basePos"/>.</summary>
    public Vector3 deltaPos;

    public Vector3 basePos;

    /// <summary>Called on arrival, unless another command has replaced this one.</summary>
    public BaseDelegate? callback;

    /// <summary>0 for the actor's own rush speed, which monsters lack.</summary>
    public float speed;

    /// <inheritdoc cref="SkillIDMotionCommand.isForce"/>
    internal bool isForce;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Rush;
    public readonly float ClientTime => clientTime;

    internal readonly float SpeedFor(Actor actor) => speed > 0 && float.IsFinite(speed) ? speed : actor.RushSpeed;
}

/// <summary>Like Idle, but only the local player can refuse it.</summary>
public struct StopMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 faceDir, idlePos;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Stop;
    public readonly float ClientTime => clientTime;
}

public struct TeleportMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 idlePos;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Teleport;
    public readonly float ClientTime => clientTime;
}

/// <summary>Plays a cut-scene motion.</summary>
public struct StoryMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 pos;
    public int groupIndex;

    /// <summary>Above 0, selects the group in place of <see cref="groupIndex"/>.</summary>
    public int groupID = -1;

    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Story;
    public readonly float ClientTime => clientTime;
}

/// <summary>Plays an NPC's gesture.</summary>
public struct FunMotionCommand(float time) : IBaseMotionCommand
{
    public float clientTime = time;
    public Vector3 faceDir, idlePos;
    public BaseDelegate? callback;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Fun;
    public readonly float ClientTime => clientTime;

    internal static FunMotionCommand InPlace(Actor actor) => new(0) { faceDir = actor.ToFaceDir, idlePos = actor.Pos };
}

/// <summary>Gathering: the actor must stay idle and in place for a while.</summary>
public struct CollectMotionCommand(float lastTime, BaseDelegate<bool>? callback) : IBaseMotionCommand
{
    public float clientTime = App.Current.Clock.Time;
    public Vector3 faceDir, idlePos;

    /// <summary>Receives whether the gathering completed.</summary>
    public BaseDelegate<bool>? callback = callback;

    /// <summary>Duration in seconds.</summary>
    public float lastTime = lastTime;

    public readonly EBaseMotionType baseMotionType => EBaseMotionType.Collect;
    public readonly float ClientTime => clientTime;
}
