/*
 * Keeps a state that starts as NoneState and is set only inside the assembly; both methods do
 * nothing.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: no state machine runs yet.</summary>
public sealed class ActorStateControl : Component
{
    public ECharactorStateECont currentState { get; internal set; } = ECharactorStateECont.NoneState;

    public void StartCheckOLBattle() { }

    public void DelayUpdate() { }
}
