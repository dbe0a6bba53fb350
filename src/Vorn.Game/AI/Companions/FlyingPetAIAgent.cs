using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Flies a pet to a resting spot beside its owner, and every few seconds once around the owner. Unlike other agents it places
/// the actor itself, in the late update, after the owner has moved.
/// </summary>
public abstract class FlyingPetAIAgent : AIAgent
{
    /// <summary>In degrees per second, and in seconds.</summary>
    const float circleSpeed = 360, CircleDuration = 0.9f;

    /// <summary>The fraction of the remaining distance that the pet covers per metre that its owner could run.</summary>
    const float CatchUpRate = 0.5f;

    /// <summary>A circle starts up to this many seconds late.</summary>
    const int MaxCircleDelay = 2;

    readonly Actor actor;
    readonly Actor? belongTarget;
    readonly Flight flight;
    EPetState currentPetState;
    float lastCircleTime, circlePassTime;
    Vector3 lastMovePos;

    private protected FlyingPetAIAgent(Actor actor, Flight flight)
    {
        this.actor = actor;
        this.flight = flight;
        lastMovePos = actor.Pos;
        belongTarget = actor.FindOwner();
    }

    public enum EPetState { Idle, Circle }

    /// <summary>Always false: no agent runs a <see cref="PetPickState"/>, so the player picks up drops itself.</summary>
    public bool IsAutoPickState => false;

    static Clock Clock => App.Current.Clock;

    /// <summary>The hook for equipment that lets a pet pick up drops. It does nothing.</summary>
    public void UpdatePickState() { }

    public override void OnLateProcess()
    {
        if (belongTarget == null) return;
        var wait = flight.circleDeltaTime + App.Current.Random.Next(MaxCircleDelay + 1);
        if (currentPetState != EPetState.Circle && Clock.Time - lastCircleTime >= wait) StartCircle();
        UpdatePosAndRotate(currentPetState == EPetState.Circle ? UpdateCirclePos() : UpdateIdlePos());
    }

    public void StartCircle()
    {
        circlePassTime = 0;
        lastCircleTime = Clock.Time;
        currentPetState = EPetState.Circle;
    }

    public Vector3 UpdateIdlePos() => SpotAt(0);

    public Vector3 UpdateCirclePos()
    {
        circlePassTime += Clock.Delta;
        var spot = SpotAt(circlePassTime * circleSpeed);
        if (circlePassTime >= CircleDuration)
        {
            currentPetState = EPetState.Idle;
            circlePassTime = 0;
        }
        return spot;
    }

    /// <summary>The pet looks where it flies, and at its owner once it has arrived.</summary>
    public void UpdatePosAndRotate(Vector3 target)
    {
        if (target.Near(Vector3.Zero) || actor.Trans is not { } model || belongTarget is not { } owner) return;
        var way = target - lastMovePos;
        var hasArrived = way.Length() < flight.errorDis;
        var moveSpeed = Vector3.Distance(target, actor.Pos) * owner.ActData.MoveSpeed * CatchUpRate;
        // The limit keeps a long frame from throwing the pet past its target.
        var step = Math.Min(moveSpeed * Clock.Delta, way.Length());
        actor.Pos = lastMovePos = hasArrived ? target : lastMovePos + (way.Normalized() * step);
        var look = hasArrived ? owner.Pos + (Vector3.UnitY * flight.flyHeight) - target : way;
        model.Rotation = look.Near(Vector3.Zero) ? Quaternion.Identity : Rotation.Look(look);
    }

    /// <param name="angle">Degrees around the owner, from the resting spot.</param>
    Vector3 SpotAt(float angle) => belongTarget is { } owner
        ? owner.Pos - (Vector3.Transform(owner.Facing, Rotation.FromYaw(angle)) * flight.radius)
            + (Vector3.UnitY * flight.flyHeight)
        : actor.Pos;

    /// <param name="radius">Metres behind the owner; negative is in front.</param>
    /// <param name="errorDis">Within this distance the pet snaps to its target.</param>
    /// <param name="circleDeltaTime">The least seconds between the starts of two circles.</param>
    private protected readonly record struct Flight(float radius, float flyHeight, float errorDis, float circleDeltaTime);
}

/// <summary>The first pet rests behind its owner.</summary>
public sealed class PetAIAgent(Actor actor)
    : FlyingPetAIAgent(actor, new Flight(radius: 2, flyHeight: 1, errorDis: 0.3f, circleDeltaTime: 8));

/// <summary>The second pet rests in front of its owner.</summary>
public sealed class Pet2AIAgent(Actor actor)
    : FlyingPetAIAgent(actor, new Flight(radius: -2, flyHeight: 1.5f, errorDis: 0.2f, circleDeltaTime: 12));
