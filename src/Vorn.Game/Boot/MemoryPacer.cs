using System.Globalization;

namespace Vorn.Core;

/// <summary>
/// Decides when to collect garbage. A collection stalls the game, so it runs rarely and, if the host reports memory usage,
/// only when memory is low. Timestamps are <see cref="TimeManager.NowTime"/> values.
/// </summary>
sealed class MemoryPacer
{
    float startGCTime = float.PositiveInfinity;
    long lastGCTime;

    public static string Describe(MemoryData now) => string.Create(
        CultureInfo.InvariantCulture, $"maxMemory:{now.maxMemory} totalMemory:{now.totalMemory} freeMemory:{now.freeMemory}");

    public void Start(long now)
    {
        lastGCTime = now;
        startGCTime = (Config.maxGCTime / 1000) - 10;
    }

    public void Collected(long now) => lastGCTime = now;

    /// <param name="realTime">Real seconds since the program started.</param>
    /// <param name="queryMemory">Returns null if the host reports no memory usage; every interval then collects.</param>
    public bool IsDue(float realTime, long now, Func<MemoryData?> queryMemory)
    {
        if (Config.maxGCTime <= 0 || realTime < startGCTime || now - lastGCTime < Config.maxGCTime) return false;
        lastGCTime = now;
        var seconds = Config.maxGCTime / 1000;
        if (Config.minGCMemory < 0 || queryMemory() is not { } memory)
        {
            CustomDebug.Log($"[GC]超过{seconds}秒，进行一次主动GC");
            return true;
        }
        CustomDebug.Log($"[GC]检测内存 {Describe(memory)}");
        if (memory.freeMemory >= Config.minGCMemory && memory.totalMemory < Config.maxUseGCMemory) return false;
        CustomDebug.Log(
            $"[GC]超过{seconds}秒,并且内存低于{Config.minGCMemory}MB或内存占用高于{Config.maxUseGCMemory}MB，进行一次主动GC");
        return true;
    }

    public bool IsDueWhenLow(long now)
    {
        if (now - lastGCTime < Config.lowMemoryGCTime) return false;
        lastGCTime = now;
        return true;
    }
}
