using Vorn.Core;

namespace Vorn.UI;

/// <summary>Object pools for short-lived UI records.</summary>
public sealed class UIPoolManager
{
    /// <summary>Caps the pool: scripts also create their own requests, up to 100,000 for a long list.</summary>
    const int MaxPooledRequests = 1000;

    readonly BuffChanges buffChanges = new();
    readonly Queue<DDataUpdateReq> dDataUpdateReqQueue = [];
    readonly Queue<BuffInfo> buffInfoQueue = [];
    int buffIndex;

    /// <summary>The request code is reset, but the values may be left over from an earlier use.</summary>
    public DDataUpdateReq GetDDataUpdateReq()
    {
        if (dDataUpdateReqQueue.TryDequeue(out var oldest)) oldest.ClearData();
        return oldest;
    }

    public void EnterPool(DDataUpdateReq req)
    {
        if (dDataUpdateReqQueue.Count < MaxPooledRequests) dDataUpdateReqQueue.Enqueue(req);
    }

    public BuffInfo GetBuffInfo()
    {
        if (!buffInfoQueue.TryDequeue(out var oldest)) return new BuffInfo(buffIndex++);
        oldest.ResetData();
        return oldest;
    }

    public void EnterPool(BuffInfo bi) => buffInfoQueue.Enqueue(bi);

    /// <summary>Returns a single shared instance.</summary>
    public BuffChanges GetBuffChanges() => buffChanges;
}
