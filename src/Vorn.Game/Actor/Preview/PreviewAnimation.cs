using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays the requested pose on a previewed model.</summary>
sealed class PreviewAnimation
{
    const string Idle = "idle";

    /// <summary>The animator states, by animation type.</summary>
    static readonly ImmutableArray<string> States =
        [Idle, "run", "born_1", "fun_1", "idle_1", "idlemoto", "idlemoto_2", "awake", "idlerider", "attack_0_0"];

    Animator? actorAnimator;
    int preAniType;

    public static string GetAniType(int type) => (uint)type < States.Length ? States[type] : Idle;

    /// <summary>Does nothing if that type is already playing. A skeleton without the state stands idle.</summary>
    public void StartPlayAni(Animator animator, int aniType)
    {
        if (animator == actorAnimator && aniType == preAniType) return;
        actorAnimator = animator;
        preAniType = aniType;
        var playAniName = GetAniType(aniType);
        animator.Play(animator.HasState(playAniName) ? playAniName : Idle);
        // The animator of a new model would show the state only from the next frame.
        animator.Update(0);
    }

    /// <summary>Restarts a finished animation, unless its clip loops by itself.</summary>
    public void UpdateAnimator(bool isAniLoop)
    {
        if (isAniLoop || actorAnimator is not { CurrentState: { NormalizedTime: > 1 } state }) return;
        if (state.IsName(GetAniType(preAniType))) actorAnimator.Play(state.NameHash);
    }

    public void ForgetModel() => actorAnimator = null;
}
