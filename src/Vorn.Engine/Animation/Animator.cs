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
    Renderer? lastVisible;
    float fadeDuration, fadeTime;

    /// <summary>No camera has had the chance to see the hierarchy yet, and its first frame must not show an old pose.</summary>
    bool wasJustEnabled;

    /// <summary>Assigning another controller restores the rest pose and starts the new default state.</summary>
    [Saved]
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (controller == value) return;
            rig?.ApplyPose(null, 0);
            controller = value;
            rig = null;
            Rewind();
        }
    }

    /// <summary>Leaves the transforms alone while no renderer in the hierarchy is visible. Time and toggles still run.</summary>
    [Saved] public bool SkipWhenInvisible { get; set; }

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

    /// <summary>Blends to a state, even the running one. A running cross-fade ends first. An unknown state is ignored.</summary>
    /// <param name="duration">In seconds; 0 switches at once.</param>
    public void CrossFade(int nameHash, float duration, float normalizedTime = 0)
    {
        if (controller?.Find(nameHash) is not { } state) return;
        EndFade();
        NextState = new AnimatorStateInfo(state, normalizedTime * state.Length);
        fadeDuration = duration;
        fadeTime = 0;
        if (duration <= 0) EndFade();
    }

    /// <summary>Jumps to the start of the default state.</summary>
    public void Rewind()
    {
        CurrentState = new AnimatorStateInfo(controller?.DefaultState, 0);
        NextState = default;
    }

    /// <summary>Advances by any number of seconds, 0 included, and applies the result to the hierarchy.</summary>
    public void Update(float seconds)
    {
        if (IsDestroyed || CurrentState.State == null) return;
        CurrentState = CurrentState.Advance(seconds);
        NextState = NextState.Advance(seconds);
        fadeTime += seconds;
        if (fadeTime >= fadeDuration) EndFade();
        rig ??= new AnimationRig(Transform);
        if (!SkipWhenInvisible || wasJustEnabled || IsVisible()) ApplyPose(rig);
        wasJustEnabled = false;
        // Toggles come last, so that the hooks they trigger see this frame's pose.
        rig.ApplyToggles(CurrentState.Clip, CurrentState.Time);
    }

    protected internal override void OnEnabled()
    {
        wasJustEnabled = true;
        // A new component gets no frame hooks until the next frame, but its hierarchy is drawn in this frame.
        if (rig == null && CurrentState.State != null) ApplyPose(rig = new AnimationRig(Transform));
    }

    protected internal override void OnDisabled() => wasJustEnabled = false;

    protected internal override void OnAnimate() => Update(App.Clock.Delta);

    static Renderer? FindVisible(Transform node)
    {
        if (!node.Object.ActiveInHierarchy) return null;
        // Indexed loops: foreach over these interfaces would allocate.
        var (components, children) = (node.Object.Components, node.Children);
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Renderer { IsVisible: true } renderer) return renderer;
        }
        for (var i = 0; i < children.Count; i++)
        {
            if (FindVisible(children[i]) is { } found) return found;
        }
        return null;
    }

    // Searched again instead of listed once, because the game adds and swaps parts at any time.
    bool IsVisible() => lastVisible is { IsVisible: true } || (lastVisible = FindVisible(Transform)) != null;

    void ApplyPose(AnimationRig target)
    {
        if (NextState.State == null) target.ApplyPose(CurrentState.Clip, CurrentState.Time);
        else target.ApplyBlend(CurrentState.Clip, CurrentState.Time, NextState.Clip, NextState.Time, fadeTime / fadeDuration);
    }

    void EndFade()
    {
        if (NextState.State != null)
        {
            CurrentState = NextState;
            NextState = default;
        }
    }
}
