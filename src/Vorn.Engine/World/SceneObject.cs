namespace Vorn.Engine;

/// <summary>A named node of the world with a place in it and components that make it do something.</summary>
public sealed class SceneObject : EngineObject
{
    readonly List<Component> components = [];
    bool active = true;

    internal SceneObject(World world, string name, bool dormant = false)
    {
        World = world;
        Name = name;
        Dormant = dormant;
        Transform = new Transform(this);
    }

    public string Name { get; set; }

    public Transform Transform { get; }

    public Layers Layer { get; set; } = Layers.Default;

    public string Tag { get; set; } = "";

    public World World { get; }

    public App App => World.App;

    public IReadOnlyList<Component> Components => components;

    /// <summary>Its own switch; it is on only when all above it are on too.</summary>
    public bool Active
    {
        get => active;
        set
        {
            active = value;
            UpdateActivity();
        }
    }

    public bool ActiveInHierarchy { get; private set; }

    /// <summary>The root of a template: it and all below it never run, only their copies do.</summary>
    internal bool Dormant { get; }

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Component component)
    {
        Attach(component);
        component.Refresh();
        return component;
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
        {
            if (component is T found) return found;
        }
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>All components of a type on this object and below it, parents before their children.</summary>
    public List<T> GetAll<T>(bool alsoInactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, alsoInactive);
        return found;
    }

    /// <summary>Copies it with all below it. The copy has "(Copy1)" behind its name, and runs at once if it is active.</summary>
    public SceneObject Copy(Transform? parent = null) => ObjectCopier.Copy(this, parent);

    /// <summary>Keeps it, and with it all below it, when the world is cleared for another scene.</summary>
    public void Keep() => World.Keep(this);

    /// <summary>Destroys it with all below it at the end of the frame.</summary>
    public void Destroy() => World.DestroyLater(this);

    public void DestroyNow()
    {
        if (Gone) return;
        SetActivity(false);
        End();
        Transform.Unlink();
    }

    internal void Attach(Component component)
    {
        component.Object = this;
        component.Serial = World.NextSerial();
        components.Add(component);
        component.OnAttached();
    }

    /// <summary>Sets the switch without running anything, for an object that is still being made.</summary>
    internal void SetOwnActive(bool value) => active = value;

    internal void Remove(Component component) => components.Remove(component);

    internal void UpdateActivity() =>
        SetActivity(active && !Dormant && !Gone && (Transform.Parent?.Object.ActiveInHierarchy ?? true));

    void SetActivity(bool value)
    {
        if (ActiveInHierarchy == value) return;
        ActiveInHierarchy = value;
        for (var i = 0; i < components.Count; i++) components[i].Refresh();
        Transform.ForEachChild(static child => child.Object.UpdateActivity());
    }

    void End()
    {
        foreach (var component in components.ToArray()) component.End();
        Gone = true;
        Transform.ForEachChild(static child => child.Object.End());
    }

    void Collect<T>(List<T> found, bool alsoInactive) where T : class
    {
        if (!ActiveInHierarchy && !alsoInactive) return;
        foreach (var component in components)
        {
            if (component is T match) found.Add(match);
        }
        foreach (var child in Transform.Children) child.Object.Collect(found, alsoInactive);
    }
}

static class ObjectCopier
{
    // Others cut the last seven characters, or all from the bracket on, to get the template's name back.
    const string Suffix = "(Copy1)";

    public static SceneObject Copy(SceneObject original, Transform? parent)
    {
        var map = new CopyMap();
        var copy = CopyTree(original, map);
        copy.Name += Suffix;
        CopyMembers(original, copy, map);
        copy.Transform.SetParent(parent, keepPlace: false);
        return copy;
    }

    /// <summary>Makes all objects and components first, so that every reference finds its copy.</summary>
    static SceneObject CopyTree(SceneObject original, CopyMap map)
    {
        var copy = new SceneObject(original.World, original.Name) { Layer = original.Layer, Tag = original.Tag };
        map.Add(original, copy);
        map.Add(original.Transform, copy.Transform);
        copy.Transform.CopyPlace(original.Transform);
        foreach (var component in original.Components)
        {
            var twin = (Component)Activator.CreateInstance(component.GetType())!;
            map.Add(component, twin);
            copy.Attach(twin);
        }
        foreach (var child in original.Transform.Children) CopyTree(child.Object, map).Transform.Link(copy.Transform);
        return copy;
    }

    static void CopyMembers(SceneObject original, SceneObject copy, CopyMap map)
    {
        for (var i = 0; i < original.Components.Count; i++)
        {
            var component = original.Components[i];
            foreach (var member in component.Type.Saved) member.Copy(component, copy.Components[i], map);
        }
        for (var i = 0; i < original.Transform.Children.Count; i++)
        {
            CopyMembers(original.Transform.Children[i].Object, copy.Transform.Children[i].Object, map);
        }
        copy.SetOwnActive(original.Active);
    }
}
