namespace Vorn.Engine;

/// <summary>Memory usage of this process, in MB.</summary>
public static class ProcessMemory
{
    /// <summary>Managed heap committed, as of the last collection.</summary>
    public static int Reserved => ToMegabytes(GC.GetGCMemoryInfo().TotalCommittedBytes);

    /// <summary>Working set, including textures and native libraries.</summary>
    public static int Used => ToMegabytes(Environment.WorkingSet);

    static int ToMegabytes(long bytes) => (int)(bytes >> 20);
}
