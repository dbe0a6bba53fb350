using System.Globalization;

namespace Vorn.Core;

static class InlineImageTag
{
    /// <summary>Returns the markup that shows a sprite inside a text, such as "[013#01#star#s]".</summary>
    public static string Of(string sprite)
    {
        // The tag starts with the number of characters between its brackets, including these three digits.
        var body = $"#01#{sprite}#s";
        return string.Create(CultureInfo.InvariantCulture, $"[{body.Length + 3:D3}{body}]");
    }
}
