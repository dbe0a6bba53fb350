using System.Text.RegularExpressions;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Runs web requests as coroutines of the root component: they stop with it, and each fails independently.</summary>
static partial class BackEnd
{
    /// <summary>The timeout in seconds for requests that start-up waits for.</summary>
    public const float StartUpTimeout = 25;

    /// <param name="start">Creates the request.</param>
    /// <param name="onEnd">Receives the finished request, whether it succeeded or failed.</param>
    public static void Run(Func<WebRequest> start, Action<WebRequest> onEnd) => MainUpdate.Instance.Start(Await(start, onEnd));

    /// <summary>Runs a signed request. Skipped with a warning if no signing key is configured.</summary>
    /// <inheritdoc cref="Run"/>
    public static void RunSigned(Func<WebRequest> start, Action<WebRequest> onEnd)
    {
        if (Deployment.Current.RequestKey != "") Run(start, onEnd);
        else CustomDebug.LogWarning("Web request skipped: the deployment has no request signing key.");
    }

    /// <summary>Starts a GET request for a script. Unlike <see cref="Web.Get"/>, it never reads local files.</summary>
    public static WebRequest Get(string url) =>
        Web.IsHttpUrl(url, out _) ? App.Current.Web.Get(url) : App.Current.Web.Refuse("Only http and https URLs are allowed.");

    /// <summary>Returns the URL without credentials, query and fragment, so that it is safe to log.</summary>
    public static string Redact(string url) => SecretParts().Replace(url, "");

    [GeneratedRegex("(?<=//)[^/?#]*@|[?#].*", RegexOptions.Singleline)]
    private static partial Regex SecretParts();

    static IEnumerator<Wait?> Await(Func<WebRequest> start, Action<WebRequest> onEnd)
    {
        using var request = start();
        yield return request;
        onEnd(request);
    }
}
