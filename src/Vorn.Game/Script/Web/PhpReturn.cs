using Vorn.Script;

namespace Vorn.Core;

/// <summary>A web back end response, as passed to the scripts.</summary>
[ForScripts]
public sealed class PhpReturn(string? reqSign, string phpAddress, string text)
{
    /// <summary>The tag that lets the script match this response to its request.</summary>
    public string? reqSign = reqSign;
    public string phpAddress = phpAddress;
    public string jsonText = text;
}
