using System.Buffers;

namespace Vorn.Engine;

/// <summary>
/// Names come from servers, scripts and packages. One that could mean something else than a file below its folder, on any
/// system, is refused on all of them.
/// </summary>
static class FileName
{
    static readonly SearchValues<char> Refused =
        SearchValues.Create([.. ":*?\"<>|", .. Enumerable.Range(0, 32).Select(static control => (char)control)]);

    // Windows opens devices by these names in every folder, whatever extension follows.
    static readonly HashSet<string> Devices = new(StringComparer.OrdinalIgnoreCase)
    {
        "CON", "PRN", "AUX", "NUL", "CONIN$", "CONOUT$",
        "COM1", "COM2", "COM3", "COM4", "COM5", "COM6", "COM7", "COM8", "COM9",
        "LPT1", "LPT2", "LPT3", "LPT4", "LPT5", "LPT6", "LPT7", "LPT8", "LPT9",
    };

    /// <summary>The name with single "/" between its parts; empty for the folder itself, none when it is refused.</summary>
    public static string? Clean(string name)
    {
        if (name.AsSpan().ContainsAny(Refused)) return null;
        var parts = name.Split(['/', '\\'], StringSplitOptions.RemoveEmptyEntries);
        return Array.TrueForAll(parts, IsPlain) ? string.Join('/', parts) : null;
    }

    // Windows drops dots and blanks at the end, so "a. " is "a"; this also covers "." and "..".
    static bool IsPlain(string part) => part[^1] is not ('.' or ' ') && !Devices.Contains(part.Split('.')[0].TrimEnd());
}
