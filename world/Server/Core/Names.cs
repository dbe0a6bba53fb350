using System.Text;

namespace Vorn.Server;

/// <summary>What names of accounts and roles have in common.</summary>
static class Names
{
    /// <summary>Whether a name has letters and digits of any script, and nothing else.</summary>
    public static bool IsPlain(string name) => name != "" && name.EnumerateRunes().All(Rune.IsLetterOrDigit);

    public static bool Same(string one, string other) => one.Equals(other, StringComparison.OrdinalIgnoreCase);
}
