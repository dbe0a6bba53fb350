using Vorn.Core;

namespace Vorn.UI;

/// <summary>Creates and pools the overheads of one kind.</summary>
/// <param name="createMaxCount">The number of overheads that may be created between two calls of <see cref="Clear"/>.</param>
sealed class OverheadPool(EHUDType kind, int createMaxCount, int maxIdleCount, Func<HUDUIComp?> create)
{
    readonly Queue<HUDUIComp> idle = new();

    // Not lowered when an overhead is dropped.
    int createCount;

    public int CreateMaxCount { get; set; } = createMaxCount;

    public int MaxIdleCount => maxIdleCount;

    /// <summary>Returns the overhead that has been idle the longest, or null.</summary>
    public HUDUIComp? TakeIdle() => idle.TryDequeue(out var overhead) ? overhead : null;

    /// <summary>Logs an error and returns null once the cap is reached.</summary>
    public HUDUIComp? Create()
    {
        if (createCount >= CreateMaxCount)
        {
            CustomDebug.LogError($"{kind}超过最大HUD数量:{CreateMaxCount}");
            return null;
        }
        createCount++;
        return create();
    }

    public void Return(HUDUIComp overhead)
    {
        overhead.Hide();
        if (idle.Count < maxIdleCount) idle.Enqueue(overhead);
        else overhead.OnRecycle();
    }

    public void Clear()
    {
        while (idle.TryDequeue(out var overhead)) overhead.OnDestroy();
        createCount = 0;
    }
}
