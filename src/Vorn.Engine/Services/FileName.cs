using System.Buffers;
using System.Diagnostics.CodeAnalysis;

namespace Vorn.Engine;

/// <summary>
/// Validates untrusted file names from servers, scripts and packages. A name that on any OS could refer to something other
/// than a file inside its root folder is rejected on every OS.
/// </summary>
public static class FileName
{
    /// <summary>At three bytes a character, this leaves room for an extension within the 255 bytes of a file name.</summary>
    const int MaxPlainLength = 64;

    static readonly SearchValues<char> InvalidChars =
        SearchValues.Create([.. ":*?\"<>|", .. Enumerable.Range(0, 32).Select(static control => (char)control)]);

    // Reserved device names on Windows, in any folder and with any extension.
    static readonly HashSet<string> Devices = new(StringComparer.OrdinalIgnoreCase)
    {
        "CON", "PRN", "AUX", "NUL", "CONIN$", "CONOUT$",
        "COM1", "COM2", "COM3", "COM4", "COM5", "COM6", "COM7", "COM8", "COM9",
        "LPT1", "LPT2", "LPT3", "LPT4", "LPT5", "LPT6", "LPT7", "LPT8", "LPT9",
    };

    /// <summary>Normalizes separators to a single "/". Returns "" for the root folder and null for a rejected name.</summary>
    public static string? Clean(string name)
    {
        if (name.AsSpan().ContainsAny(InvalidChars)) return null;
        var parts = name.Split(['/', '\\'], StringSplitOptions.RemoveEmptyEntries);
        return Array.TrueForAll(parts, IsValidSegment) ? string.Join('/', parts) : null;
    }

    /// <summary>True for the name of a file without any folder.</summary>
    public static bool IsPlain([NotNullWhen(true)] string? name) =>
        name is { Length: > 0 and <= MaxPlainLength } && Clean(name) == name && !name.Contains('/');

    // Windows strips trailing dots and spaces, so "a. " means "a". This also rejects "." and "..".
    static bool IsValidSegment(string part) => part[^1] is not ('.' or ' ') && !Devices.Contains(part.Split('.')[0].TrimEnd());
}
