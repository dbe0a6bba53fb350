using System.Numerics;

namespace Vorn.Core;

public enum EPlayerInputModel
{
    Disable,
    OnLineBattle,
}

/// <summary>An input model: decides what each control event means for the local player.</summary>
public abstract class AbstractInput2Action(EPlayerInputModel playerInputModel)
{
    public EPlayerInputModel TheInputModel => playerInputModel;

    /// <summary>A horizontal unit vector while the stick is held, otherwise zero.</summary>
    public Vector3 JoyStrickInWorldDir { get; protected set; } // sic

    public PlayerAIAgent? aiAgent => player?.aiAgent as PlayerAIAgent;

    public ActorStateControl? actorStateControl => player?.ActStateControl;

    /// <summary>The player that <see cref="FindPlayer"/> found; null once that actor is destroyed.</summary>
    protected Actor? player { get => field is { IsDestroy: false } ? field : null; private set; }

    public abstract void StartState();

    public abstract void EndState();

    /// <param name="index">The slot on the skill panel; 0 is the basic attack.</param>
    /// <returns>Whether the press was accepted.</returns>
    public abstract bool PressButtonDown(int index);

    public abstract void HoldButton(int index, float passTime);

    public abstract void ReleaseButtonUp(int index);

    public abstract void PressJoystrick();

    public abstract void ReleaseJoystrick();

    /// <param name="dir">A unit vector on the screen: x right, y up.</param>
    public abstract void MoveJoystrick(Vector2 dir);

    public abstract void ClickGround(Vector3 groundPos);

    public abstract void DoubleClickGround(Vector3 groundPos);

    public abstract void SelectActor(Actor? act);

    public abstract void TabButtonPress();

    /// <returns>Whether the automatic battle is now on.</returns>
    public abstract bool AIButtonPress();

    public abstract void Zoom(float delta);

    protected void FindPlayer() => player = ActorManager.Instance.Player;
}
