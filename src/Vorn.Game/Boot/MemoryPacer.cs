using System.Globalization;

namespace Vorn.Core;

/// <summary>
/// Says when to collect what nobody uses any more. That halts the game for a moment, so it is done seldom and, where the
/// host tells how much memory is left, only when that runs short. Moments are those of <see cref="TimeManager.NowTime"/>.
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
    /// <param name="askMemory">Answers nothing where the host gives no figures; then every interval collects.</param>
    public bool IsDue(float realTime, long now, Func<MemoryData?> askMemory)
    {
        if (Config.maxGCTime <= 0 || realTime < startGCTime || now - lastGCTime < Config.maxGCTime) return false;
        lastGCTime = now;
        var seconds = Config.maxGCTime / 1000;
        if (Config.minGCMemory < 0 || askMemory() is not { } memory)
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
