namespace Vorn.Engine;

/// <summary>Holds all scene objects and runs their components' frame hooks.</summary>
public sealed class World
{
    readonly HookList[] hooks = [.. Enumerable.Range(0, (int)Hook.FrameHooks).Select(hook => new HookList((Hook)hook))];
    readonly List<Component> unstarted = [];
    readonly List<EngineObject> destroyQueue = [];
    readonly HashSet<SceneObject> kept = [];
    int serial;

    internal World(App app) => App = app;

    public App App { get; }

    public IReadOnlyList<Transform> Roots => RootList;

    internal List<Transform> RootList { get; } = [];

    /// <summary>Raised with a node and its former parent when the node's parent or sibling index changes.</summary>
    internal event Action<Transform, Transform?>? Reordered;

    public SceneObject Create(string name, Transform? parent = null)
    {
        var sceneObject = new SceneObject(this, name);
        sceneObject.Transform.SetParent(parent, keepWorldTransform: false);
        return sceneObject;
    }

    /// <summary>Creates the root of a template. Its hierarchy never runs; only copies of it do.</summary>
    public SceneObject CreateTemplate(string name) => new(this, name, isTemplateRoot: true);

    /// <summary>Returns the first active object at a path such as "a/b". The path may start at any depth.</summary>
    public SceneObject? Find(string path)
    {
        var slash = path.IndexOf('/');
        return FindFrom(RootList, slash < 0 ? path : path.AsSpan(0, slash), path)?.Object;
    }

    /// <summary>Returns the first component of a type on any active object.</summary>
    public T? FindComponent<T>() where T : class => FindComponent<T>(RootList);

    /// <summary>Destroys all objects for a scene change, except those with <see cref="SceneObject.KeepAcrossScenes"/>.</summary>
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

    internal void DestroyLater(EngineObject target) => destroyQueue.Add(target);

    internal void StartLater(Component component) => unstarted.Add(component);

    internal void RegisterHooks(Component component)
    {
        for (var hook = 0; hook < hooks.Length; hook++)
        {
            if (component.Type.Has((Hook)hook)) hooks[hook].Add(component);
        }
    }

    internal void Run(Hook hook) => hooks[(int)hook].Run(App);

    /// <summary>Calls the pending first-frame hooks; components created by those hooks wait for the next frame.</summary>
    internal void RunFirstFrames()
    {
        var count = unstarted.Count;
        for (var i = 0; i < count; i++) unstarted[i].RunFirstFrame();
        unstarted.RemoveRange(0, count);
    }

    internal void FlushDestroyQueue()
    {
        // Hooks may queue more objects, which this same loop destroys.
        for (var i = 0; i < destroyQueue.Count; i++)
        {
            if (destroyQueue[i] is SceneObject target) target.DestroyNow();
            else (destroyQueue[i] as Component)?.DestroyNow();
        }
        destroyQueue.Clear();
        kept.RemoveWhere(static root => !root.Exists());
    }

    internal void DestroyAll()
    {
        kept.Clear();
        Clear();
        FlushDestroyQueue();
    }

    static Transform? FindFrom(List<Transform> nodes, ReadOnlySpan<char> firstName, string path)
    {
        foreach (var node in nodes)
        {
            if (!node.Object.ActiveInHierarchy) continue;
            Transform? found = null;
            if (firstName.SequenceEqual(node.Object.Name))
            {
                if (firstName.Length == path.Length) return node;
                found = node.Find(path.AsSpan(firstName.Length + 1), alsoInactive: false);
            }
            if ((found ?? FindFrom(node.ChildList, firstName, path)) is { } match) return match;
        }
        return null;
    }

    static T? FindComponent<T>(List<Transform> nodes) where T : class
    {
        foreach (var node in nodes)
        {
            if (!node.Object.ActiveInHierarchy) continue;
            if ((node.Object.Get<T>() ?? FindComponent<T>(node.ChildList)) is { } found) return found;
        }
        return null;
    }
}
