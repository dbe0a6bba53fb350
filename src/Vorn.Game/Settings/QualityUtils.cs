using Vorn.Engine;

namespace Vorn.Core;

public static class QualityUtils
{
    /// <summary>The device has 2 GB of memory or less.</summary>
    public static bool IsLowMem => Shared.Of<MemoryClass>().Low;

    /// <summary>Caches the device query.</summary>
    sealed class MemoryClass
    {
        public bool Low { get; } = App.Current.Device.MemorySize < 2049;
    }
}
