using System.Globalization;

namespace Vorn.Core;

/// <summary>
/// Decides when to collect garbage. A collection stalls the game, so it runs rarely and, if the host reports memory usage,
/// only when memory is low. All times are real seconds since the program started: the server clock jumps when it is set.
/// </summary>
sealed class MemoryPacer
{
    const float Milliseconds = 1000;

    float startGCTime = float.PositiveInfinity;
    float lastGCTime;

    public static string Describe(MemoryData now) => string.Create(
        CultureInfo.InvariantCulture, $"maxMemory:{now.maxMemory} totalMemory:{now.totalMemory} freeMemory:{now.freeMemory}");

    public void Start(float now)
    {
        lastGCTime = now;
        startGCTime = (Config.maxGCTime / Milliseconds) - 10;
    }

    public void Collected(float now) => lastGCTime = now;

    /// <param name="queryMemory">Returns null if the host reports no memory usage; every interval then collects.</param>
    public bool IsDue(float now, Func<MemoryData?> queryMemory)
    {
        var seconds = Config.maxGCTime / Milliseconds;
        if (seconds <= 0 || now < startGCTime || now - lastGCTime < seconds) return false;
        lastGCTime = now;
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

    public bool IsDueWhenLow(float now)
    {
        if (now - lastGCTime < Config.lowMemoryGCTime / Milliseconds) return false;
        lastGCTime = now;
        return true;
    }
}
