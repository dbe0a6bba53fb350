namespace Vorn.Engine.Tests;

/// <summary>Writes down each hook that is called, with the name of its object.</summary>
class Recorder : Component
{
    [Saved] public List<string> Calls = [];
    [Saved] public SceneObject? Friend;
    [Saved] public string Fails = "";

    void Note(string hook)
    {
        Calls.Add($"{Object.Name}.{hook}");
        if (Fails == hook) throw new InvalidOperationException($"{hook} fails on purpose");
    }

    protected internal override void OnCreated() => Note("created");
    protected internal override void OnEnabled() => Note("on");
    protected internal override void OnFirstFrame() => Note("first");
    protected internal override void OnUpdate() => Note("update");
    protected internal override void OnLateUpdate() => Note("late");
    protected internal override void OnGui() => Note("gui");
    protected internal override void OnDisabled() => Note("off");
    protected internal override void OnDestroyed() => Note("destroyed");
}
