using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Hosts, keys and limits of the world that this copy of the game belongs to. The package's built-in file "deployment.json"
/// sets them by these names; what it leaves out stays as it is here. A host may have a scheme in front, else it's https.
/// </summary>
sealed class Deployment
{
    const string FileName = "deployment";

    public string ContentHost { get; init; } = "content.invalid";

    /// <summary>The web back end, for hosts that don't name one.</summary>
    public string ApiHost { get; init; } = "api.invalid";

    /// <summary>The web back end of the platforms 9001 and 9002.</summary>
    public string RegionalApiHost { get; init; } = "api.invalid";

    /// <summary>By platform; those that aren't listed report to the web back end.</summary>
    public Dictionary<string, string> ReportHosts { get; init; } = [];

    /// <summary>By platform; those that aren't listed pay at the web back end.</summary>
    public Dictionary<string, string> PayHosts { get; init; } = [];

    /// <summary>Follows each path whose hash names a file.</summary>
    public string NameKey { get; init; } = "plumtax";

    /// <summary>Follows each text whose hash signs a web request.</summary>
    public string RequestKey { get; init; } = "";

    /// <summary>16 characters, for files without a version key.</summary>
    public string FileKey { get; init; } = "qzmvtrplwkxnhgsy";

    /// <summary>14 characters; the two of a version key make a whole key of them.</summary>
    public string FileKeyStart { get; init; } = "";

    /// <summary>16 bytes as hexadecimal digits, with which the decryption of each file begins.</summary>
    public string FileVector { get; init; } = "e3b8c1d94a6f0257e3b8c1d94a6f0257";

    /// <summary>
    /// Of whoever publishes versions: an elliptic curve key (P-256, base 64). Without it, nobody vouches for what comes over
    /// the network, so no code from there runs.
    /// </summary>
    public string PublisherKey { get; init; } = "";

    /// <summary>The stored name of a text file that may be missing without a word.</summary>
    public string QuietFile { get; init; } = "";

    /// <summary>Seconds of work after which a call into the scripts is ended.</summary>
    public float LongestScriptCall { get; init; } = 1;

    /// <summary>The same for calls in which the scripts start or begin anew.</summary>
    public float LongestScriptStart { get; init; } = 10;

    public static Deployment Current => Shared.Of<Place>().Settings;

    /// <summary>Over plain http, anyone on the way could change what comes. Within this machine there is nobody.</summary>
    public static bool IsSafe(string address) =>
        Web.IsAddress(address, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || uri.IsLoopback);

    public static string AddressOf(string host) => IsSafe(host) ? host : $"https://{host.Split("://")[^1]}";

    static Deployment Read()
    {
        if (App.Current.Files.ReadBuiltIn(FileName) is not { } file) return new Deployment();
        var problems = new List<RecordProblem>();
        var read = Records.Read<Deployment>(file, problems);
        foreach (var problem in problems) App.Current.Log.Error($"{FileName}.json{problem}");
        return read ?? new Deployment();
    }

    sealed class Place
    {
        public Deployment Settings { get; } = Read();
    }
}
