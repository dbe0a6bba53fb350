using System.Text;

namespace Vorn.Engine;

/// <summary>UTF-8 helpers that skip a leading byte order mark.</summary>
static class Utf8Text
{
    public static ReadOnlySpan<byte> SkipBom(ReadOnlySpan<byte> utf8) =>
        utf8.StartsWith(Encoding.UTF8.Preamble) ? utf8[3..] : utf8;

    public static string Decode(ReadOnlySpan<byte> utf8) => Encoding.UTF8.GetString(SkipBom(utf8));
}
