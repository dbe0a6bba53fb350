/*
 * Keeps one hook's components sorted and calls them once per Run. Add only queues a component, Run
 * merges the queue before looping, and the same loop drops components that stopped. The registered
 * flag on each component spans both lists and prevents duplicates.
 */
namespace Vorn.Engine;

/// <summary>The components registered for one hook, in execution order. Stopped components are removed lazily.</summary>
sealed class HookList(Hook hook)
{
    readonly List<Component> members = [], pending = [];
    readonly Comparison<Component> order = (a, b) =>
    {
        var byType = a.Type.OrderOf(hook).CompareTo(b.Type.OrderOf(hook));
        return byType != 0 ? byType : a.Serial.CompareTo(b.Serial);
    };

    /// <summary>Takes effect at the start of the next <see cref="Run"/>.</summary>
    public void Add(Component component)
    {
        if (component.IsRegistered(hook)) return;
        component.SetRegistered(hook, true);
        pending.Add(component);
    }

    public void Run(App app)
    {
        MergePending();
        var kept = 0;
        for (var i = 0; i < members.Count; i++)
        {
            var component = members[i];
            if (!component.Running)
            {
                // Clearing the flag lets a later Add register the component again.
                component.SetRegistered(hook, false);
                continue;
            }
            // Kept before the call, so a component that throws is logged and still runs next time.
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

    void MergePending()
    {
        if (pending.Count == 0) return;
        // Sorting is skipped when appending keeps the order: with equal type orders, serials 3, 5
        // followed by pending 7, 8 need no sort, but pending 4 does.
        var sorted = members.Count == 0 || order(members[^1], pending[0]) < 0;
        for (var i = 1; sorted && i < pending.Count; i++) sorted = order(pending[i - 1], pending[i]) < 0;
        members.AddRange(pending);
        pending.Clear();
        if (!sorted) members.Sort(order);
    }
}
