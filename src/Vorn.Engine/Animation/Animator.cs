namespace Vorn.Engine;

/// <summary>A state and how far it has played. The default value means no state.</summary>
/// <param name="Time">Seconds of clip time played so far.</param>
public readonly record struct AnimatorStateInfo(AnimatorState? State, double Time)
{
    /// <summary>0 if there is no state.</summary>
    public int NameHash => State?.NameHash ?? 0;

    /// <summary>1 at the end of the clip. Keeps growing after that, whether the clip loops or not.</summary>
    public float NormalizedTime => State == null ? 0 : (float)(Time / State.Length);

    internal AnimationClip? Clip => State?.Clip;

    public bool IsName(string? name) => State != null && State.Name == name;

    internal AnimatorStateInfo Advance(float seconds) => this with { Time = Time + seconds * (State?.Speed ?? 0) };
}

/// <summary>
/// Plays the states of a controller on its object's hierarchy. While enabled it advances every frame; a disabled animator
/// is stepped by hand with <see cref="Update"/>. A state change shows with the next update.
/// </summary>
public sealed class Animator : Component
{
    AnimatorController? controller;
    AnimationRig? rig;
    float fadeDuration, fadeTime;

    /// <summary>Assigning another controller restores the rest pose and starts the new default state.</summary>
    [Saved]
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (controller == value) return;
            rig?.ApplyPose(null, 0);
            (controller, rig) = (value, null);
            (CurrentState, NextState) = (new AnimatorStateInfo(value?.DefaultState, 0), default);
        }
    }

    public AnimatorStateInfo CurrentState { get; private set; }

    /// <summary>The target of the running cross-fade; its hash is 0 if there is none.</summary>
    public AnimatorStateInfo NextState { get; private set; }

    /// <summary>FNV-1a: the same in every run, unlike <see cref="string.GetHashCode()"/>.</summary>
    public static int StringToHash(string name)
    {
        var hash = 2166136261;
        foreach (var character in name) hash = (hash ^ character) * 16777619;
        return (int)hash;
    }

    public bool HasState(string name) => HasState(StringToHash(name));

    public bool HasState(int nameHash) => controller?.Find(nameHash) != null;

    /// <inheritdoc cref="Play(int, float)"/>
    public void Play(string name, float normalizedTime = 0) => Play(StringToHash(name), normalizedTime);

    /// <summary>Jumps to a state, even the running one. An unknown state is ignored.</summary>
    public void Play(int nameHash, float normalizedTime = 0) => CrossFade(nameHash, 0, normalizedTime);

    /// <inheritdoc cref="CrossFade(int, float, float)"/>
    public void CrossFade(string name, float duration, float normalizedTime = 0) =>
        CrossFade(StringToHash(name), duration, normalizedTime);

    /// <summary>Blends to a state, even the running one. A running cross-fade ends first. An unknown state is ignored.</summary>
    /// <param name="duration">In seconds; 0 switches at once.</param>
    public void CrossFade(int nameHash, float duration, float normalizedTime = 0)
    {
        if (controller?.Find(nameHash) is not { } state) return;
        EndFade();
        NextState = new AnimatorStateInfo(state, normalizedTime * state.Length);
        (fadeDuration, fadeTime) = (duration, 0);
        if (duration <= 0) EndFade();
    }

    /// <summary>Advances by any number of seconds, 0 included, and applies the result to the hierarchy.</summary>
    public void Update(float seconds)
    {
        if (IsDestroyed || CurrentState.State == null) return;
        (CurrentState, NextState) = (CurrentState.Advance(seconds), NextState.Advance(seconds));
        fadeTime += seconds;
        if (fadeTime >= fadeDuration) EndFade();
        rig ??= new AnimationRig(Transform);
        if (NextState.State == null) rig.ApplyPose(CurrentState.Clip, CurrentState.Time);
        else rig.ApplyBlend(CurrentState.Clip, CurrentState.Time, NextState.Clip, NextState.Time, fadeTime / fadeDuration);
        // Toggles come last, so that the hooks they trigger see this frame's pose.
        rig.ApplyToggles(CurrentState.Clip, CurrentState.Time);
    }

    protected internal override void OnAnimate() => Update(App.Clock.Delta);

    void EndFade()
    {
        if (NextState.State != null) (CurrentState, NextState) = (NextState, default);
    }
}
