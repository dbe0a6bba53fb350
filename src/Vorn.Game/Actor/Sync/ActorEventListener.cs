namespace Vorn.Core;

/// <summary>Stand-in: applies the server's messages about actors.</summary>
public sealed class ActorEventListener
{
    public void Init() { }

    public void Destroy() { }
}
