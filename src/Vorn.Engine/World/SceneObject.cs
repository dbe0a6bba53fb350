namespace Vorn.Engine;

/// <summary>A named node of the scene hierarchy, with a transform and components.</summary>
public sealed class SceneObject : EngineObject
{
    readonly List<Component> components = [];
    bool active = true;

    internal SceneObject(World world, string name, bool isTemplateRoot = false)
    {
        World = world;
        Name = name;
        IsTemplateRoot = isTemplateRoot;
        Transform = new Transform(this);
    }

    public string Name { get; set; }

    public Transform Transform { get; }

    public Layers Layer { get; set; } = Layers.Default;

    public string Tag { get; set; } = "";

    public World World { get; }

    public App App => World.App;

    public IReadOnlyList<Component> Components => components;

    /// <summary>The object's own flag; <see cref="ActiveInHierarchy"/> also requires all ancestors to be active.</summary>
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

    /// <summary>A template's root and its descendants never run; only their copies do.</summary>
    internal bool IsTemplateRoot { get; }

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

    /// <summary>Returns all components of a type on this object and its descendants, parents first.</summary>
    public List<T> GetAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, includeInactive);
        return found;
    }

    /// <summary>Sets the layer of this object and of all its descendants; a layer is not inherited.</summary>
    public void SetLayerRecursively(Layers layer)
    {
        Layer = layer;
        for (var i = 0; i < Transform.Children.Count; i++) Transform.Children[i].Object.SetLayerRecursively(layer);
    }

    /// <summary>Clones the object and its descendants, appending "(Copy1)" to the name. An active copy runs at once.</summary>
    public SceneObject Copy(Transform? parent = null) => ObjectCopier.Copy(this, parent);

    /// <summary>Makes this root object and its descendants survive a scene change.</summary>
    public void KeepAcrossScenes() => World.Keep(this);

    /// <summary>Destroys the object and its descendants at the end of the frame.</summary>
    public void Destroy() => World.DestroyLater(this);

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        SetActivity(false);
        MarkDestroyed();
        Transform.Unlink();
    }

    internal void Attach(Component component)
    {
        component.Object = this;
        component.Serial = World.NextSerial();
        components.Add(component);
        component.OnAttached();
    }

    /// <summary>Sets the active flag without calling any hooks, for an object under construction.</summary>
    internal void SetOwnActive(bool value) => active = value;

    internal void Remove(Component component) => components.Remove(component);

    internal void UpdateActivity() =>
        SetActivity(active && !IsTemplateRoot && !IsDestroyed && (Transform.Parent?.Object.ActiveInHierarchy ?? true));

    void SetActivity(bool value)
    {
        if (ActiveInHierarchy == value) return;
        ActiveInHierarchy = value;
        for (var i = 0; i < components.Count; i++) components[i].Refresh();
        Transform.ForEachChild(static child => child.Object.UpdateActivity());
    }

    void MarkDestroyed()
    {
        foreach (var component in components.ToArray()) component.MarkDestroyed();
        IsDestroyed = true;
        Transform.ForEachChild(static child => child.Object.MarkDestroyed());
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
