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

/// <summary>Stand-in: pop-ups for gained items.</summary>
public sealed class ItemAddManager : HudStandIn
{
    public static ItemAddManager Instance => Shared.Of<ItemAddManager>();
}

/// <summary>Stand-in: lines of text for changed attributes.</summary>
public sealed class AttriShowTextManager : HudStandIn
{
    public static AttriShowTextManager Instance => Shared.Of<AttriShowTextManager>();
}
