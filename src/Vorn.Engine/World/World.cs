namespace Vorn.Engine;

/// <summary>All scene objects of a program, and the frame hooks of their components.</summary>
public sealed class World
{
    readonly HookList[] hooks = [.. Enumerable.Range(0, (int)Hook.FrameHooks).Select(hook => new HookList((Hook)hook))];
    readonly List<Component> unstarted = [];
    readonly List<EngineObject> doomed = [];
    readonly HashSet<SceneObject> kept = [];
    int serial;

    internal World(App app) => App = app;

    public App App { get; }

    public IReadOnlyList<Transform> Roots => RootList;

    internal List<Transform> RootList { get; } = [];

    /// <summary>Raised for a node, with its former parent, when its parent or place among its siblings has changed.</summary>
    internal event Action<Transform, Transform?>? Reordered;

    public SceneObject Create(string name, Transform? parent = null)
    {
        var made = new SceneObject(this, name);
        made.Transform.SetParent(parent, keepPlace: false);
        return made;
    }

    /// <summary>Makes the root of a template: what hangs below it never runs, only its copies do.</summary>
    public SceneObject CreateTemplate(string name) => new(this, name, dormant: true);

    /// <summary>The first active object at a path of names such as "a/b", which may begin with any active object.</summary>
    public SceneObject? Find(string path)
    {
        var cut = path.IndexOf('/');
        var name = cut < 0 ? path : path[..cut];
        foreach (var start in Active(RootList))
        {
            if (start.Name != name) continue;
            var found = cut < 0 ? start.Transform : start.Transform.Find(path[(cut + 1)..], alsoInactive: false);
            if (found != null) return found.Object;
        }
        return null;
    }

    /// <summary>A component of a type on any active object.</summary>
    public T? FindComponent<T>() where T : class =>
        Active(RootList).Select(found => found.Get<T>()).FirstOrDefault(found => found != null);

    /// <summary>Destroys all objects but those that were kept, to make room for another scene.</summary>
    public void Clear()
    {
        foreach (var root in RootList.ToArray())
        {
            if (!kept.Contains(root.Object)) root.Object.DestroyNow();
        }
    }

    internal void Keep(SceneObject root) => kept.Add(root);

    internal int NextSerial() => ++serial;

    internal void OrderChanged(Transform node, Transform? formerParent) => Reordered?.Invoke(node, formerParent);

    internal void DestroyLater(EngineObject thing) => doomed.Add(thing);

    internal void StartLater(Component component) => unstarted.Add(component);

    internal void Join(Component component)
    {
        for (var hook = 0; hook < hooks.Length; hook++)
        {
            if (component.Type.Has((Hook)hook)) hooks[hook].Add(component);
        }
    }

    internal void Run(Hook hook) => hooks[(int)hook].Run(App);

    /// <summary>First-frame hooks; a component that is made during them waits for the next frame.</summary>
    internal void RunFirstFrames()
    {
        var count = unstarted.Count;
        for (var i = 0; i < count; i++) unstarted[i].FirstFrame();
        unstarted.RemoveRange(0, count);
    }

    internal void DestroyDoomed()
    {
        // Hooks may doom more objects; these go in the same sweep.
        for (var i = 0; i < doomed.Count; i++)
        {
            if (doomed[i] is SceneObject thing) thing.DestroyNow();
            else (doomed[i] as Component)?.DestroyNow();
        }
        doomed.Clear();
        kept.RemoveWhere(static root => !root.Exists());
    }

    internal void DestroyAll()
    {
        kept.Clear();
        Clear();
        DestroyDoomed();
    }

    static IEnumerable<SceneObject> Active(IReadOnlyList<Transform> nodes)
    {
        foreach (var node in nodes)
        {
            if (!node.Object.ActiveInHierarchy) continue;
            yield return node.Object;
            foreach (var below in Active(node.Children)) yield return below;
        }
    }
}
