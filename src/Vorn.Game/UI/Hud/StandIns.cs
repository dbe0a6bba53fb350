using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: the calls that <see cref="HUDManager"/> makes to each of its managers.</summary>
public abstract class HudStandIn
{
    public void Init() { }

    public void Update() { }

    public void OnEnter() { }

    public void OnExit() { }

    public void Reset() { }

    public void OnDestroy() { }
}
