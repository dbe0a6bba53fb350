using CusProtobuf;

namespace Vorn.Net;

/// <summary>
/// When to ask the server to go on with the old session on a new connection, and what its answer means. Times are seconds
/// of the frame clock.
/// </summary>
sealed class SessionResume
{
    /// <summary>Between two requests, and for an answer.</summary>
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

    /// <summary>Requests on this connection.</summary>
    public int ReconnectCount { get; private set; }

    /// <summary>An answer is awaited.</summary>
    public bool IsAsked => stage == Stage.Asked;

    /// <summary>Forgets what happened on another connection.</summary>
    public void Reset() => (stage, ReconnectCount) = (Stage.Idle, 0);

    public void Ask(float now) => (stage, lastConnectTime, ReconnectCount) = (Stage.Asked, now, ReconnectCount + 1);

    public bool IsDue(float now) => stage == Stage.AskLater && now - lastConnectTime > maxConnectTime;

    public bool IsOverdue(float now) => stage == Stage.Asked && now - lastConnectTime > maxConnectTime;

    public Verdict Take(ReconnectRsp answer, float now)
    {
        var verdict = answer.errCode switch
        {
            1 => Verdict.SignInAgain,
            3 => ReconnectCount < maxConnectCount ? Verdict.AskLater : Verdict.SignInAgain,
            _ => Verdict.Resumed,
        };
        stage = verdict == Verdict.AskLater ? Stage.AskLater : Stage.Idle;
        lastConnectTime = now;
        return verdict;
    }
}
