using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Hosts, keys and limits of this deployment. The built-in file "deployment.json" overrides them by property name; omitted
/// properties keep the defaults below. A host may include a URL scheme; the default is https.
/// </summary>
sealed class Deployment
{
    const string FileName = "deployment";

    public string ContentHost { get; init; } = "content.invalid";

    /// <summary>The web back end, used when the host application doesn't specify one.</summary>
    public string ApiHost { get; init; } = "api.invalid";

    /// <summary>The web back end for platforms 9001 and 9002.</summary>
    public string RegionalApiHost { get; init; } = "api.invalid";

    /// <summary>Keyed by platform; unlisted platforms use the web back end.</summary>
    public Dictionary<string, string> ReportHosts { get; init; } = [];

    /// <summary>Keyed by platform; unlisted platforms use the web back end.</summary>
    public Dictionary<string, string> PayHosts { get; init; } = [];

    /// <summary>Salt appended to a path before it is hashed into a file name.</summary>
    public string NameKey { get; init; } = "plumtax";

    /// <summary>Secret appended to a web request's text before it is hashed into a signature.</summary>
    public string RequestKey { get; init; } = "";

    /// <summary>The 16-character AES key for files without a version key.</summary>
    public string FileKey { get; init; } = "qzmvtrplwkxnhgsy";

    /// <summary>The first 14 characters of the AES key; the 2-character version key completes it.</summary>
    public string FileKeyStart { get; init; } = "";

    /// <summary>The AES initialization vector: 16 bytes in hexadecimal.</summary>
    public string FileVector { get; init; } = "e3b8c1d94a6f0257e3b8c1d94a6f0257";

    /// <summary>
    /// The publisher's public key (ECDSA P-256, Base64). Without it downloads can't be verified, so downloaded code is never
    /// run.
    /// </summary>
    public string PublisherKey { get; init; } = "";

    /// <summary>The stored name of a text file whose absence is not reported.</summary>
    public string QuietFile { get; init; } = "";

    /// <summary>Time limit in seconds after which a script call is aborted.</summary>
    public float LongestScriptCall { get; init; } = 1;

    /// <summary>Time limit in seconds for the calls that start or restart the scripts.</summary>
    public float LongestScriptStart { get; init; } = 10;

    public static Deployment Current => Shared.Of<Holder>().Settings;

    /// <summary>True for https or loopback URLs. Plain http to another machine could be tampered with in transit.</summary>
    public static bool IsSecureUrl(string url) =>
        Web.IsHttpUrl(url, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || uri.IsLoopback);

    public static string UrlOf(string host) => IsSecureUrl(host) ? host : $"https://{host.Split("://")[^1]}";

    static Deployment Read()
    {
        if (App.Current.Files.ReadBuiltIn(FileName) is not { } file) return new Deployment();
        var problems = new List<RecordProblem>();
        var read = Records.Read<Deployment>(file, problems);
        foreach (var problem in problems) App.Current.Log.Error($"{FileName}.json{problem}");
        return read ?? new Deployment();
    }

    sealed class Holder
    {
        public Deployment Settings { get; } = Read();
    }
}
