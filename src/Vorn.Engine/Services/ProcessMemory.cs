namespace Vorn.Engine;

/// <summary>What the program itself takes, in MB.</summary>
public static class ProcessMemory
{
    /// <summary>Held by objects, garbage included.</summary>
    public static int Allocated => ToMegabytes(GC.GetTotalMemory(forceFullCollection: false));

    /// <summary>Kept ready for objects, as of the last collection.</summary>
    public static int Reserved => ToMegabytes(GC.GetGCMemoryInfo().TotalCommittedBytes);

    /// <summary>Everything, pictures and libraries included.</summary>
    public static int Used => ToMegabytes(Environment.WorkingSet);

    static int ToMegabytes(long bytes) => (int)(bytes >> 20);
}
