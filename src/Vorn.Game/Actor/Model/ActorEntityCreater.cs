namespace Vorn.Core;

/// <summary>Stand-in: builds and owns one actor's model.</summary>
public abstract class ActorEntityCreater
{
    public virtual void BeforeDestroy(bool saveHUD, bool saveAI) { }

    public virtual void Destroy() { }

    public void ChangeModel(string? head, string? body) { }

    public void CheckRecreatePlayerAI() { }

    public void LateUpdate() { }
}
