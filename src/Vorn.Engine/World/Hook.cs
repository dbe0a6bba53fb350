namespace Vorn.Engine;

/// <summary>When a component is called; each stands for the method <c>On...</c> of <see cref="Component"/>.</summary>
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

    /// <summary>No hook: those before it belong to the frame, those behind it to the camera on the same object.</summary>
    FrameHooks,
    BeforeRender,
    ImagePass,
    AllHooks,
}

/// <summary>Places a component type in the frame: low numbers come first, equal ones in the order of their creation.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute : Attribute
{
    public int Update { get; init; }
    public int Late { get; init; }
}

/// <summary>The components of one hook, in their order. One that no longer runs drops out when its turn comes.</summary>
sealed class HookList(Hook hook)
{
    readonly List<Component> members = [], newcomers = [];
    readonly Comparison<Component> order = (a, b) =>
    {
        var byType = a.Type.OrderOf(hook).CompareTo(b.Type.OrderOf(hook));
        return byType != 0 ? byType : a.Serial.CompareTo(b.Serial);
    };

    /// <summary>The component is called from the next pass on.</summary>
    public void Add(Component component)
    {
        if (component.Joined(hook)) return;
        component.SetJoined(hook, true);
        newcomers.Add(component);
    }

    public void Run(App app)
    {
        TakeNewcomers();
        var kept = 0;
        for (var i = 0; i < members.Count; i++)
        {
            var component = members[i];
            if (!component.Running)
            {
                component.SetJoined(hook, false);
                continue;
            }
            members[kept++] = component;
            try
            {
                component.Call(hook);
            }
            catch (Exception e)
            {
                app.Log.Exception(e);
            }
        }
        members.RemoveRange(kept, members.Count - kept);
    }

    void TakeNewcomers()
    {
        if (newcomers.Count == 0) return;
        var sorted = members.Count == 0 || order(members[^1], newcomers[0]) < 0;
        for (var i = 1; sorted && i < newcomers.Count; i++) sorted = order(newcomers[i - 1], newcomers[i]) < 0;
        members.AddRange(newcomers);
        newcomers.Clear();
        if (!sorted) members.Sort(order);
    }
}
