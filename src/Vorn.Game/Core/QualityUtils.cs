/*
 * Flags a device with 2048 MB of memory or less.
 */
using Vorn.Engine;

namespace Vorn.Core;

public static class QualityUtils
{
    public static bool IsLowMem => App.Current.Device.MemorySize < 2049;
}
