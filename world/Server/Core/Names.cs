namespace Vorn.Server;

/// <summary>Compares account names and role names.</summary>
static class Names
{
    public static bool Same(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);
}
