using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The animation track of a motion. It steps the model's animator by hand, so that poses keep time with hits.</summary>
public sealed class BaseAni
{
    /// <summary>As an animation step: the same as the progress step.</summary>
    internal const float SameStep = -1;

    /// <summary>Poses never blend.</summary>
    const float crossFadeTime = 0;

    readonly int stateHash;
    readonly float totalTime;
    readonly bool isLoop;

    /// <summary>A cut-scene clip, which runs on the animator's own update.</summary>
    readonly bool isStory;

    Animator? animator;
    bool isInUse;
    int loopTimes;

    public BaseAni(Actor actor, BaseMotionData data)
    {
        var aniName = data.aniName ?? "";
        stateHash = Animator.StringToHash(aniName);
        totalTime = data.aniTime;
        isLoop = data.Loops;
        isStory = !isLoop && aniName.Contains("story", StringComparison.Ordinal);
        KeyFrameTime = data.keyFrameTime;
        AheadAniLevel = data.beforeLevel;
        LateAniLevel = data.afterLevel;
        RefreshData(actor);
    }

    public float KeyFrameTime { get; }

    /// <summary>Seconds since the start; keeps growing over loops.</summary>
    public float PassTime { get; private set; }

    /// <summary>The level needed to interrupt the animation before its key frame.</summary>
    public int AheadAniLevel { get; }

    /// <summary>The level needed from the key frame on.</summary>
    public int LateAniLevel { get; }

    public void RefreshData(Actor actor)
    {
        animator = actor.InnerGO.Exists() ? actor.InnerGO.Get<Animator>() : null;
        animator?.Enabled = false;
    }

    public void StartAni()
    {
        loopTimes = 0;
        PassTime = 0;
        isInUse = true;
        if (!animator.Exists()) return;
        animator.Enabled = false;
        animator.CrossFade(stateHash, crossFadeTime);
        // Shows the first pose even if the motion isn't stepped before the frame is drawn.
        animator.Update(0);
    }

    /// <param name="isNewLoop">Also true when an animation that doesn't loop reaches its end.</param>
    /// <param name="aniDeltaTime">The animator's step; -1 for the same as <paramref name="progressDeltaTime"/>.</param>
    /// <returns>The fraction played. A looping animation stays below 1.</returns>
    public float OnProcess(float progressDeltaTime, out bool isNewLoop, float aniDeltaTime)
    {
        isNewLoop = false;
        if (!isInUse) return 1;
        PassTime += progressDeltaTime;
        var progress = totalTime > 0 ? PassTime / totalTime : 1;
        var loops = (int)progress;
        isNewLoop = loops != loopTimes;
        loopTimes = loops;
        Animate(aniDeltaTime == SameStep ? progressDeltaTime : aniDeltaTime);
        return isLoop ? progress - loops : progress;
    }

    public bool IsFinish() => !isInUse;

    public void EndAni() => isInUse = false;

    public void Destroy()
    {
        isInUse = false;
        animator = null;
    }

    void Animate(float seconds)
    {
        if (!animator.Exists()) return;
        if (isStory) animator.Enabled = true;
        else if (seconds > 0) animator.Update(seconds);
    }
}
