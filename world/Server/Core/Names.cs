using System.Text;

namespace Vorn.Server;

/// <summary>Rules shared by account names and role names.</summary>
static class Names
{
    /// <summary>True if the name is non-empty and consists only of Unicode letters and digits.</summary>
    public static bool IsPlain(string name) => name != "" && name.EnumerateRunes().All(Rune.IsLetterOrDigit);

    public static bool Same(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);
}
