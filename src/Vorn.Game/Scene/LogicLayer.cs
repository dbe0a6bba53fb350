namespace Vorn.Core;

/// <summary>Tracks which of a number of steps are ready, one bit each.</summary>
public struct LogicLayer(int count)
{
    readonly int maxLayerCount = count;
    readonly int allReadyRefNum = count < 1 ? 0 : (1 << count) - 1;
    int logicLayer;

    public readonly bool IsAllReady => maxLayerCount >= 1 && logicLayer == allReadyRefNum;

    public void SetLayerReady(int k) => logicLayer |= 1 << k;
}
