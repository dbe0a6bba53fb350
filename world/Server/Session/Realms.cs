namespace Vorn.Server;

/// <summary>The servers that a player can choose from. This one plays them all; each has roles of its own.</summary>
static class Realms
{
    public const int First = 1;

    static readonly string[] names = ["听雪", "观潮", "问山", "归云"];

    public static bool Has(int realm) => realm >= First && realm <= names.Length;

    /// <summary>What clients show, and where they connect to.</summary>
    public static IEnumerable<object> List(string host, int port) =>
        names.Select((name, i) => new { id = First + i, name, host, port });
}
