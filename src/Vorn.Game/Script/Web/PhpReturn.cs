using Vorn.Script;

namespace Vorn.Core;

/// <summary>An answer of the web back end on its way to the scripts.</summary>
[ForScripts]
public sealed class PhpReturn(string? reqSign, string phpAddress, string text)
{
    /// <summary>By which the script that asked knows its answer.</summary>
    public string? reqSign = reqSign;
    public string phpAddress = phpAddress;
    public string jsonText = text;
}
