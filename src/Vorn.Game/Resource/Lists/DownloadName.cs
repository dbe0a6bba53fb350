using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Validates names in the download folder at the point where they enter: lists, responses and scripts.</summary>
static class DownloadName
{
    /// <summary>How the names of the client's own files end, in the download folder and in the staging folder.</summary>
    static readonly ImmutableArray<string> ReservedEndings =
        [ResFileManager.infoName, SignedList.FileName, "serial.txt", ".dll", ".part"];

    /// <summary>Returns the canonical spelling, or null if the name is invalid or reserved.</summary>
    public static string? Normalize(string name)
    {
        if (FileName.Clean(name) is not { Length: > 0 } clean) return null;
        // A folder with a reserved name would block the file just as well.
        var first = clean.Split('/')[0];
        return ReservedEndings.Any(ending => first.EndsWith(ending, StringComparison.OrdinalIgnoreCase)) ? null : clean;
    }

    /// <summary>True if two normalized names are equal on some file system, or one is a folder of the other.</summary>
    public static bool Collide(string a, string b) => IsAtOrBelow(a, b) || IsAtOrBelow(b, a);

    static bool IsAtOrBelow(string name, string folder) =>
        name.StartsWith(folder, StringComparison.OrdinalIgnoreCase)
        && (name.Length == folder.Length || name[folder.Length] == '/');
}
