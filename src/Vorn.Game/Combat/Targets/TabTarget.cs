using Vorn.Engine;

namespace Vorn.Core;

/// <summary>An actor that the tab key has visited, and skips for a while.</summary>
public sealed class TabTarget(uint id)
{
    public uint chooseTargetID => id;

    /// <summary>Game time in seconds.</summary>
    public float chooseTime { get; private set; } = Now;

    static float Now => App.Current.Clock.Time;

    public bool IsThis(uint id) => id == chooseTargetID;

    public void ResetTime() => chooseTime = Now;

    public bool IsTimeOut() => Config.tabLockTime < Now - chooseTime;
}
