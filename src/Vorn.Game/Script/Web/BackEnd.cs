using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Runs web requests as coroutines of the root component: they stop with it, and each fails independently.</summary>
static class BackEnd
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
        else CustomDebug.LogWarning("The web back end isn't asked: this installation has no key to sign requests with.");
    }

    static IEnumerator<Wait?> Await(Func<WebRequest> start, Action<WebRequest> onEnd)
    {
        using var request = start();
        yield return request;
        onEnd(request);
    }
}
