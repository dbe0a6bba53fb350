/*
 * Lets a test see the order of hooks and make one of them fail. Each hook passes its short name to
 * Record, which notes it and throws if Fails holds the same name.
 */
namespace Vorn.Engine.Tests;

/// <summary>Records each lifecycle hook call with the name of its object.</summary>
class Recorder : Component
{
    /// <summary>
    /// Saved fields carry over to a copied object: it gets a list of its own, and Friend points to
    /// the copied child.
    /// </summary>
    [Saved] public List<string> Calls = [];
    [Saved] public SceneObject? Friend;
    [Saved] public string Fails = "";

    void Record(string hook)
    {
        // Noted before the throw, so a failing hook still appears in the list.
        Calls.Add($"{Object.Name}.{hook}");
        if (Fails == hook) throw new InvalidOperationException($"{hook} fails on purpose");
    }

    protected internal override void OnCreated() => Record("created");
    protected internal override void OnEnabled() => Record("on");
    protected internal override void OnFirstFrame() => Record("first");
    protected internal override void OnUpdate() => Record("update");
    protected internal override void OnLateUpdate() => Record("late");
    protected internal override void OnGui() => Record("gui");
    protected internal override void OnDisabled() => Record("off");
    protected internal override void OnDestroyed() => Record("destroyed");
}
