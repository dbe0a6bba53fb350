namespace Vorn.Engine;

/// <summary>Memory usage of this process, in MB.</summary>
public static class ProcessMemory
{
    /// <summary>Working set, including textures and native libraries.</summary>
    public static int Used => (int)(Environment.WorkingSet >> 20);
}
