using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Has a disk write down which files a folder has. Windows does that by itself, and the library has no call for it.
/// </summary>
static partial class FolderSync
{
    const int ReadOnly = 0;

    public static void Flush(string path)
    {
        if (OperatingSystem.IsWindows()) return;
        var folder = Open(path, ReadOnly);
        if (folder < 0) throw new IOException($"'{path}' can't be opened: {Marshal.GetLastPInvokeErrorMessage()}");
        // Some file systems refuse it for folders; they have no better way either.
        _ = Sync(folder);
        _ = Close(folder);
    }

    [LibraryImport("libc", EntryPoint = "open", SetLastError = true, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Open(string path, int flags);

    [LibraryImport("libc", EntryPoint = "fsync")]
    private static partial int Sync(int file);

    [LibraryImport("libc", EntryPoint = "close")]
    private static partial int Close(int file);
}
