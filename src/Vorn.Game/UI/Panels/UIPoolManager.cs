using Vorn.Core;

namespace Vorn.UI;

/// <summary>Records that come and go by the hundred, kept to be used again.</summary>
public sealed class UIPoolManager
{
    /// <summary>Scripts may also make requests themselves, a hundred thousand for a long list.</summary>
    const int MostRequests = 1000;

    readonly BuffChanges buffChanges = new();
    readonly Queue<DDataUpdateReq> dDataUpdateReqQueue = [];
    readonly Queue<BuffInfo> buffInfoQueue = [];
    int buffIndex;

    /// <summary>Its values may be left from an earlier use; its code isn't.</summary>
    public DDataUpdateReq GetDDataUpdateReq()
    {
        if (dDataUpdateReqQueue.TryDequeue(out var oldest)) oldest.ClearData();
        return oldest;
    }

    public void EnterPool(DDataUpdateReq req)
    {
        if (dDataUpdateReqQueue.Count < MostRequests) dDataUpdateReqQueue.Enqueue(req);
    }

    public BuffInfo GetBuffInfo()
    {
        if (!buffInfoQueue.TryDequeue(out var oldest)) return new BuffInfo(buffIndex++);
        oldest.ResetData();
        return oldest;
    }

    public void EnterPool(BuffInfo bi) => buffInfoQueue.Enqueue(bi);

    /// <summary>The one that all share.</summary>
    public BuffChanges GetBuffChanges() => buffChanges;
}
