/*
 * Initialises and activates one machine, then forwards the actor's updates to it.
 */
namespace Vorn.Core;

/// <summary>Steps the machine of a follower, baby or escort.</summary>
public abstract class CompanionAIAgent : AIAgent
{
    readonly CompanionAIMachine fAiMachine;

    private protected CompanionAIAgent(Actor actor, CompanionAIMachine machine)
    {
        fAiMachine = machine;
        // Must precede SetActive, which enables the states created here.
        machine.Init(actor);
        SetActive(true);
    }

    public override void OnProcess() => fAiMachine.Update();

    /// <summary>
    /// Unregisters the message handler that the machine's Init registered.
    /// </summary>
    public override void OnDestroy() => fAiMachine.Destroy();

    public void SetActive(bool active) => fAiMachine.SetActive(active);
}
