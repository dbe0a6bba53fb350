namespace Vorn.Engine;

/// <summary>A component callback. Each is matched by name, via reflection, to a <c>Component.On...</c> method.</summary>
enum Hook
{
    Update,
    FixedUpdate,
    Animate,
    LateUpdate,
    Particles,
    Gui,
    Pause,
    Focus,
    Quit,

    /// <summary>A marker, not a hook: the frame loop calls the hooks above, and the object's camera calls those below.</summary>
    FrameHooks,
    BeforeRender,
    ImagePass,
    AllHooks,
}

/// <summary>Sets a component type's execution order: lower numbers run first, and ties run in creation order.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute : Attribute
{
    public int Update { get; init; }
    public int Late { get; init; }
}
