using CusProtobuf;

namespace Vorn.Net;

/// <summary>
/// State machine for resuming the old session on a new connection: decides when to send the request and interprets the
/// response. Times are in seconds on the frame clock.
/// </summary>
sealed class SessionResume
{
    /// <summary>Both the retry interval and the response timeout.</summary>
    const float maxConnectTime = 5;

    const int maxConnectCount = 3;

    // Error codes of the response.
    const int SessionLost = 1, NotNow = 3;

    Stage stage;
    float lastConnectTime;

    public enum Verdict
    {
        Resumed,
        RetryLater,
        SignInAgain,
    }

    enum Stage
    {
        Idle,
        AwaitingResponse,
        RetryLater,
    }

    /// <summary>The number of requests sent on this connection.</summary>
    public int ReconnectCount { get; private set; }

    public bool IsAwaitingResponse => stage == Stage.AwaitingResponse;

    /// <summary>Discards the state of the previous connection.</summary>
    public void Reset()
    {
        stage = Stage.Idle;
        ReconnectCount = 0;
    }

    public void OnRequestSent(float now)
    {
        stage = Stage.AwaitingResponse;
        lastConnectTime = now;
        ReconnectCount++;
    }

    public bool IsRetryDue(float now) => stage == Stage.RetryLater && now - lastConnectTime > maxConnectTime;

    public bool HasTimedOut(float now) => stage == Stage.AwaitingResponse && now - lastConnectTime > maxConnectTime;

    public Verdict OnResponse(ReconnectRsp response, float now)
    {
        var outcome = response.errCode switch
        {
            SessionLost => Verdict.SignInAgain,
            NotNow => ReconnectCount < maxConnectCount ? Verdict.RetryLater : Verdict.SignInAgain,
            _ => Verdict.Resumed,
        };
        stage = outcome == Verdict.RetryLater ? Stage.RetryLater : Stage.Idle;
        lastConnectTime = now;
        return outcome;
    }
}
