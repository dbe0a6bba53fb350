namespace Vorn.Core;

/// <summary>Decides what an actor does. It is created with the model; the actor owns and steps it.</summary>
public abstract class AIAgent
{
    /// <summary>Drops the pending skill and goal.</summary>
    public virtual void ResetSkill() { }

    /// <summary>Called when the actor's model has been rebuilt.</summary>
    public virtual void UpdateData(Actor actor) { }

    /// <summary>Runs just before the actor's command queue, so a command queued here is dealt in the same update.</summary>
    public virtual void OnProcess() { }

    /// <summary>Not called while the actor's model is hidden.</summary>
    public virtual void OnLateProcess() { }

    public virtual void OnDestroy() { }
}
