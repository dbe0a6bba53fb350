namespace Vorn.Server;

/// <summary>The entries of the server list. This process hosts all of them; each has its own roles.</summary>
static class Realms
{
    public const int First = 1;

    // The client shows the text "realm.NAME".
    static readonly string[] names = ["snow", "tide", "mountain", "cloud"];

    public static bool Has(int realm) => realm >= First && realm <= names.Length;

    /// <summary>Returns the server list for clients: id, name, host and port.</summary>
    public static IEnumerable<object> List(string host, int port) =>
        names.Select((name, i) => new { id = First + i, name, host, port });
}
