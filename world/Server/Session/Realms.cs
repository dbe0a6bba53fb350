namespace Vorn.Server;

/// <summary>The entries of the server list. This process hosts all of them; each has its own roles.</summary>
static class Realms
{
    public const int First = 1;

    /// <summary>The server on which all realms meet. It isn't listed, and has no roles.</summary>
    public const int CrossServer = 100;

    static readonly Phrase[] names =
        [new("Snowsong", "听雪"), new("Tidewatch", "观潮"), new("Pilgrim's Peak", "问山"), new("Cloudhome", "归云")];

    public static bool Has(int realm) => realm >= First && realm <= names.Length;

    public static Phrase NameOf(int realm) => names[realm - First];

    /// <summary>Returns the server list for clients: id, names, host and port.</summary>
    public static IEnumerable<object> List(string host, int port) =>
        names.Select((name, i) => new { id = First + i, name = name.English, chineseName = name.Chinese, host, port });
}
