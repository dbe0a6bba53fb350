/*
 * Reuses the dot that has waited longest and builds a new one only when the queue is empty. Reset
 * destroys just the queued dots; those still in use stay with their holders.
 */
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Pool of unused red dots.</summary>
public sealed class UIRedDotManager
{
    readonly Queue<UIRedDot> dotRecycleQueue = [];

    public static UIRedDotManager Instance => Shared.Of<UIRedDotManager>();

    public UIRedDot CreateDot() => dotRecycleQueue.TryDequeue(out var oldest) ? oldest : new UIRedDot();

    public void RecycleDot(UIRedDot? dot)
    {
        if (dot == null) return;
        dot.Recycle();
        dotRecycleQueue.Enqueue(dot);
    }

    public void Reset()
    {
        while (dotRecycleQueue.TryDequeue(out var dot)) dot.Destory();
    }

    public void Destory() // sic
    {
        Reset();
        Shared.Forget<UIRedDotManager>();
    }
}
