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

    Stage stage;
    float lastConnectTime;

    public enum Verdict
    {
        Resumed,
        AskLater,
        SignInAgain,
    }

    enum Stage
    {
        Idle,
        Asked,
        AskLater,
    }

    /// <summary>The number of requests sent on this connection.</summary>
    public int ReconnectCount { get; private set; }

    public bool IsAsked => stage == Stage.Asked;

    /// <summary>Discards the state of the previous connection.</summary>
    public void Reset() => (stage, ReconnectCount) = (Stage.Idle, 0);

    public void Ask(float now) => (stage, lastConnectTime, ReconnectCount) = (Stage.Asked, now, ReconnectCount + 1);

    public bool IsDue(float now) => stage == Stage.AskLater && now - lastConnectTime > maxConnectTime;

    public bool IsOverdue(float now) => stage == Stage.Asked && now - lastConnectTime > maxConnectTime;

    public Verdict Take(ReconnectRsp response, float now)
    {
        var outcome = response.errCode switch
        {
            1 => Verdict.SignInAgain,
            3 => ReconnectCount < maxConnectCount ? Verdict.AskLater : Verdict.SignInAgain,
            _ => Verdict.Resumed,
        };
        stage = outcome == Verdict.AskLater ? Stage.AskLater : Stage.Idle;
        lastConnectTime = now;
        return outcome;
    }
}
