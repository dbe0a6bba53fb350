namespace Vorn.Core;

/// <summary>Loads one part of a map on entry and tears it down when the player leaves.</summary>
public abstract class AbstractLoadFactory
{
    /// <summary>Progress from 0 to 1. Subclasses that compute it ignore the setter.</summary>
    public abstract float Percent { get; set; }

    /// <summary>Why this part can never finish loading, as a line for the log; null while it can.</summary>
    internal virtual string? Failure => null;

    public abstract void StartDownloadRes();

    /// <param name="reason">Why the player is leaving the map.</param>
    public abstract void Destroy(string reason);

    /// <summary>Called when the same map is re-entered.</summary>
    public virtual void Reset() => Percent = 0;
}

/// <summary>Loads the player and the other actors on the map.</summary>
public sealed class PlayerLoadFactory : AbstractLoadFactory
{
    public override float Percent
    {
        get => ActorManager.Instance.CheckLoading();
        set { }
    }

    public override void StartDownloadRes()
    {
        ActorManager.Instance.OnEnter();
        ActorManager.Instance.StartLoadingCheck();
    }

    public override void Destroy(string reason)
    {
        ActorManager.Instance.StopLoadingCheck();
        ActorManager.Instance.OnExit(reason);
    }

    public override void Reset()
    {
        base.Reset();
        ActorManager.Instance.OnReenter();
    }
}
