namespace Vorn.Engine;

/// <summary>
/// A behaviour attached to a <see cref="SceneObject"/>. The engine calls the <c>On...</c> hooks that a subclass overrides.
/// An exception from a hook is logged, and the frame continues.
/// </summary>
public abstract class Component : EngineObject
{
    bool enabled = true;
    bool created, started, enableNotified;
    int registeredHooks;

    protected Component() => Type = ComponentType.Of(GetType());

    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public App App => Object.App;

    /// <summary>A disabled component gets no frame hooks, but its routines keep running.</summary>
    [Saved]
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (Object != null) Refresh();
        }
    }

    /// <summary>True while the component exists and is enabled, and its object is active in the hierarchy.</summary>
    public bool Running => enabled && !IsDestroyed && Object.ActiveInHierarchy;

    internal ComponentType Type { get; }

    /// <summary>The creation order among all components of the world.</summary>
    internal int Serial { get; set; }

    /// <summary>Starts a coroutine that stops when this component is destroyed.</summary>
    public Routine Start(IEnumerator<Wait?> steps) => App.Routines.Start(this, steps);

    public Routine Delay(float seconds, Action call) => Start(After(Wait.Seconds(seconds), call));

    /// <summary>Destroys the component, but not its object, at the end of the frame.</summary>
    public void DestroyComponent() => Object.World.DestroyLater(this);

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        Deactivate();
        MarkDestroyed();
        Object.Remove(this);
    }

    /// <summary>Called once when the component is added to an object, even an inactive object or a template.</summary>
    protected internal virtual void OnAttached() { }

    /// <summary>Called once, the first time the component's object is active.</summary>
    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    /// <summary>Called once, at the start of the first frame that begins after the component was created.</summary>
    protected internal virtual void OnFirstFrame() { }

    protected internal virtual void OnFixedUpdate() { }

    protected internal virtual void OnUpdate() { }

    /// <summary>Called after routines resume and before <see cref="OnLateUpdate"/>; animators move bones here.</summary>
    protected internal virtual void OnAnimate() { }

    protected internal virtual void OnLateUpdate() { }

    protected internal virtual void OnParticles() { }

    /// <summary>Called for each pass of the immediate GUI: once to lay out, once to draw.</summary>
    protected internal virtual void OnGui() { }

    /// <summary>Called just before the camera on the same object renders.</summary>
    protected internal virtual void OnBeforeRender() { }

    /// <summary>
    /// Post-processing for the camera on the same object: the source holds its output, and this must fill the destination.
    /// </summary>
    protected internal virtual void OnImagePass(RenderTexture source, RenderTexture destination) { }

    /// <summary>Called when an ancestor canvas is added, enabled, disabled or replaced.</summary>
    protected internal virtual void OnCanvasChanged() { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    /// <param name="paused">False when the app resumes.</param>
    protected internal virtual void OnPause(bool paused) { }

    protected internal virtual void OnFocus(bool focused) { }

    protected internal virtual void OnQuit() { }

    internal bool IsRegistered(Hook hook) => (registeredHooks & (1 << (int)hook)) != 0;

    internal void SetRegistered(Hook hook, bool value) =>
        registeredHooks = value ? registeredHooks | (1 << (int)hook) : registeredHooks & ~(1 << (int)hook);

    internal void Call(Hook hook)
    {
        switch (hook)
        {
            case Hook.Update: OnUpdate(); break;
            case Hook.FixedUpdate: OnFixedUpdate(); break;
            case Hook.Animate: OnAnimate(); break;
            case Hook.LateUpdate: OnLateUpdate(); break;
            case Hook.Particles: OnParticles(); break;
            case Hook.Gui: App.Gui.Call(this); break;
            case Hook.Pause: OnPause(App.Paused); break;
            case Hook.Focus: OnFocus(App.Focused); break;
            case Hook.Quit: OnQuit(); break;
            default: throw new ArgumentOutOfRangeException(nameof(hook));
        }
    }

    /// <summary>Calls the lifecycle hooks that are due after a change to anything <see cref="Running"/> depends on.</summary>
    internal void Refresh()
    {
        if (!created && !IsDestroyed && Object.ActiveInHierarchy)
        {
            created = true;
            App.Guard(this, static self => self.OnCreated());
        }
        if (!Running)
        {
            Deactivate();
            return;
        }
        if (enableNotified) return;
        enableNotified = true;
        App.Guard(this, static self => self.OnEnabled());
        if (!enableNotified) return;
        if (started) Object.World.RegisterHooks(this);
        else Object.World.StartLater(this);
    }

    internal void Deactivate()
    {
        if (!enableNotified) return;
        enableNotified = false;
        App.Guard(this, static self => self.OnDisabled());
    }

    internal void RunFirstFrame()
    {
        if (started || !Running) return;
        started = true;
        App.Guard(this, static self => self.OnFirstFrame());
        if (Running) Object.World.RegisterHooks(this);
    }

    internal void MarkDestroyed()
    {
        if (IsDestroyed) return;
        if (created) App.Guard(this, static self => self.OnDestroyed());
        IsDestroyed = true;
    }

    static IEnumerator<Wait?> After(Wait wait, Action call)
    {
        yield return wait;
        call();
    }
}
