namespace Vorn.Core;

/// <summary>Stand-in: decides what an actor does.</summary>
public abstract class AIAgent
{
    public virtual void UpdateData(Actor actor) { }

    public virtual void OnProcess() { }

    public virtual void OnLateProcess() { }

    public virtual void ResetSkill() { }

    public virtual void OnDestroy() { }
}
