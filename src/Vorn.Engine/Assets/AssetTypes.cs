namespace Vorn.Engine;

/// <summary>The asset readers, by the type names used in bundles. The game registers its records and components here.</summary>
public sealed class AssetTypes
{
    readonly Dictionary<string, (Type Type, Func<AssetInput, EngineObject?> Read)> types = [];
    readonly Dictionary<string, Type> components = [];
    readonly List<Type> records = [];

    internal AssetTypes()
    {
        Add("texture", TextureFormat.Read);
        Add("sprite", SpriteFormat.Read);
        Add("mesh", MeshFormat.Read);
        Add("shader", ReadShader);
        Add("material", MaterialFormat.Read);
        Add("font", static input => Font.Read(input.Read()));
        Add("data", static input => new DataFile(input.Read()));
        Add("template", TemplateFormat.Read);
        Add("clip", static input => ClipFormat.Read(input.Read()));
        Add("controller", AnimatorController.Read);
        Add("audio", static input => AudioClip.Load(input.App, input.Read(), input.Name));
    }

    public void Add<T>(string name, Func<AssetInput, T?> read) where T : EngineObject => types.Add(name, (typeof(T), read));

    /// <summary>Registers a record type that bundles store as JSON, under its class name.</summary>
    public void AddRecord<T>() where T : Asset, new()
    {
        Add(typeof(T).Name, static input => input.ReadRecord<T>());
        records.Add(typeof(T));
    }

    /// <summary>Prepares the readers of the registered records on the thread pool.</summary>
    public void WarmUpRecords()
    {
        Type[] registered = [.. records];
        _ = Task.Run(() => Records.WarmUp(registered));
    }

    /// <summary>Registers a component type for use in templates, under its class name.</summary>
    public void AddComponent<T>() where T : Component, new() => components.Add(typeof(T).Name, typeof(T));

    /// <summary>Returns the class registered for a type name, or null.</summary>
    public Type? Find(string name) => types.GetValueOrDefault(name).Type;

    public EngineObject? Read(string name, AssetInput input)
    {
        if (!types.TryGetValue(name, out var type)) throw new InvalidDataException($"there is no asset type '{name}'");
        var result = type.Read(input);
        if (result is Asset { Name: "" } asset) asset.Name = input.Name;
        return result;
    }

    /// <summary>Returns null for an unknown class name. The engine's own components need no registration.</summary>
    internal Component? CreateComponent(string name)
    {
        if (!components.TryGetValue(name, out var type))
        {
            type = typeof(Component).Assembly.GetType($"{typeof(Component).Namespace}.{name}");
            if (type is not { IsPublic: true, IsAbstract: false } || !type.IsSubclassOf(typeof(Component))) return null;
            components.Add(name, type);
        }
        return (Component)Activator.CreateInstance(type)!;
    }

    /// <summary>Also adds the shader to the library, so that the game can find it by name.</summary>
    static Shader ReadShader(AssetInput input)
    {
        var shader = Shader.Parse(Utf8Text.Decode(input.Read()), input.Name);
        input.App.RenderPipeline.Shaders.Add(shader);
        return shader;
    }
}
