using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>Returns whether it wants to be called again. A script error counts as false, so it is logged only once.</summary>
public delegate bool FrameCallback();

/// <summary>Lets scripts animate their panels: cooldown sweeps, progress bars and fades.</summary>
[ForScripts]
public static class FrameCallbacks
{
    /// <summary>Game time in seconds.</summary>
    public static float Time => App.Current.Clock.Time;

    /// <summary>Calls the function once per frame, starting with the next, until it returns false.</summary>
    public static void Add(FrameCallback callback) => MainUpdate.Instance.Start(Repeat(callback));

    static IEnumerator<Wait?> Repeat(FrameCallback callback)
    {
        do yield return null;
        while (callback());
    }
}
