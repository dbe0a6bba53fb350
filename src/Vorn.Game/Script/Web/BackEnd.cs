using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Web requests as tasks of the root component: they end with it, and one that fails ends only itself.</summary>
static class BackEnd
{
    /// <summary>Seconds that it may take to answer while the player waits for the game to start.</summary>
    public const float Patience = 25;

    /// <param name="start">Makes the request.</param>
    /// <param name="onEnd">Gets it when it has ended, well or not.</param>
    public static void Run(Func<WebRequest> start, Action<WebRequest> onEnd) => MainUpdate.Instance.Start(Await(start, onEnd));

    /// <summary>The same for requests that carry a sign. Without a key there is no back end that would know it.</summary>
    /// <inheritdoc cref="Run"/>
    public static void Ask(Func<WebRequest> start, Action<WebRequest> onEnd)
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
