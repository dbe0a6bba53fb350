namespace Vorn.Engine;

/// <summary>
/// What an object of the world does. The engine calls the <c>On...</c> methods of the classes that override them, each
/// guarded: one that throws is logged, and the frame goes on.
/// </summary>
public abstract class Component : EngineObject
{
    bool enabled = true;
    bool created, started, on;
    int joined;

    protected Component() => Type = ComponentType.Of(GetType());

    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public App App => Object.App;

    /// <summary>Off, it gets no frame hooks; tasks that it started go on.</summary>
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

    /// <summary>True while it exists, is enabled and its object is active with all above it.</summary>
    public bool Running => enabled && !Gone && Object.ActiveInHierarchy;

    internal ComponentType Type { get; }

    /// <summary>Counts all components in the order of their creation.</summary>
    internal int Serial { get; set; }

    /// <summary>Starts a cooperative task that ends with this component.</summary>
    public Routine Start(IEnumerator<Wait?> steps) => App.Routines.Start(this, steps);

    public Routine Delay(float seconds, Action call) => Start(After(Wait.Seconds(seconds), call));

    /// <summary>Destroys it at the end of the frame; its object stays.</summary>
    public void Destroy() => Object.World.DestroyLater(this);

    public void DestroyNow()
    {
        if (Gone) return;
        SwitchOff();
        End();
        Object.Remove(this);
    }

    /// <summary>Once, as soon as it belongs to an object, active or not, templates included.</summary>
    protected internal virtual void OnAttached() { }

    /// <summary>Once, when it first is part of an active object.</summary>
    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    /// <summary>Once, at the start of the first frame that begins after its creation.</summary>
    protected internal virtual void OnFirstFrame() { }

    protected internal virtual void OnFixedUpdate() { }

    protected internal virtual void OnUpdate() { }

    /// <summary>Where animators move bones, between the tasks and the late pass.</summary>
    protected internal virtual void OnAnimate() { }

    protected internal virtual void OnLateUpdate() { }

    protected internal virtual void OnParticles() { }

    /// <summary>Called for each pass of the immediate GUI: once to lay out, once to draw.</summary>
    protected internal virtual void OnGui() { }

    /// <summary>On the object of a camera: just before that draws.</summary>
    protected internal virtual void OnBeforeRender() { }

    /// <summary>
    /// On the object of a camera: what that has drawn is in the source, and this brings it to the destination as it likes.
    /// </summary>
    protected internal virtual void OnImagePass(RenderTexture source, RenderTexture destination) { }

    /// <summary>A canvas above was added, enabled, disabled or exchanged.</summary>
    protected internal virtual void OnCanvasChanged() { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    /// <param name="paused">False when the program comes back.</param>
    protected internal virtual void OnPause(bool paused) { }

    protected internal virtual void OnFocus(bool focused) { }

    protected internal virtual void OnQuit() { }

    internal bool Joined(Hook hook) => (joined & (1 << (int)hook)) != 0;

    internal void SetJoined(Hook hook, bool value) => joined = value ? joined | (1 << (int)hook) : joined & ~(1 << (int)hook);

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

    /// <summary>Brings the hooks in line with <see cref="Running"/> after anything that it depends on has changed.</summary>
    internal void Refresh()
    {
        if (!created && !Gone && Object.ActiveInHierarchy)
        {
            created = true;
            App.Guard(OnCreated);
        }
        if (!Running)
        {
            SwitchOff();
            return;
        }
        if (on) return;
        on = true;
        App.Guard(OnEnabled);
        if (!on) return;
        if (started) Object.World.Join(this);
        else Object.World.StartLater(this);
    }

    internal void SwitchOff()
    {
        if (!on) return;
        on = false;
        App.Guard(OnDisabled);
    }

    internal void FirstFrame()
    {
        if (started || !Running) return;
        started = true;
        App.Guard(OnFirstFrame);
        if (Running) Object.World.Join(this);
    }

    internal void End()
    {
        if (Gone) return;
        if (created) App.Guard(OnDestroyed);
        Gone = true;
    }

    static IEnumerator<Wait?> After(Wait wait, Action call)
    {
        yield return wait;
        call();
    }
}
