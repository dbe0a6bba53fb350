namespace Vorn.Core;

/// <summary>Loads one part of a map that is entered, and takes it down when the player leaves.</summary>
public abstract class AbstractLoadFactory
{
    /// <summary>How far it is, from 0 to 1. Some work it out and don't let it be set.</summary>
    public abstract float Percent { get; set; }

    public abstract void StartDownloadRes();

    /// <param name="reason">Why the map is left.</param>
    public abstract void Destroy(string reason);

    /// <summary>The same map is entered again.</summary>
    public virtual void Reset() => Percent = 0;
}

/// <summary>The player and all others who are there.</summary>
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
