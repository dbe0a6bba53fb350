namespace Vorn.Engine;

/// <summary>Plays a single clip on its object's hierarchy, for effects and scenery that need no states.</summary>
public sealed class AnimationPlayer : Component
{
    AnimationRig? rig;
    double time;

    [Saved] public AnimationClip? Clip { get; set; }

    /// <summary>Starts the clip whenever the component is enabled.</summary>
    [Saved] public bool PlayAutomatically { get; set; } = true;

    /// <summary>Becomes false at the end of a clip that doesn't loop.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Starts from the beginning, unless the clip is already playing.</summary>
    public void Play()
    {
        if (IsPlaying || Clip == null) return;
        IsPlaying = true;
        time = 0;
        // A pooled object must not show the last frame of its previous use.
        ApplyPose(Clip);
    }

    /// <summary>Leaves the objects as they are.</summary>
    public void Stop() => IsPlaying = false;

    protected internal override void OnEnabled()
    {
        if (PlayAutomatically) Play();
    }

    protected internal override void OnDisabled() => Stop();

    protected internal override void OnAnimate()
    {
        if (!IsPlaying || Clip is not { } clip) return;
        time += App.Clock.Delta;
        IsPlaying = clip.Loop || time < clip.Length;
        ApplyPose(clip);
        rig!.ApplyToggles(clip, time);
    }

    void ApplyPose(AnimationClip clip) => (rig ??= new AnimationRig(Transform)).ApplyPose(clip, time);
}
