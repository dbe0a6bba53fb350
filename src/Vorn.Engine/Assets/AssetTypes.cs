namespace Vorn.Engine;

/// <summary>What can come out of a bundle, by the type names that it states. The game adds its records and components.</summary>
public sealed class AssetTypes
{
    readonly Dictionary<string, (Type Type, Func<AssetInput, EngineObject?> Read)> types = [];
    readonly Dictionary<string, Type> components = [];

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
    }

    public void Add<T>(string name, Func<AssetInput, T?> read) where T : EngineObject => types.Add(name, (typeof(T), read));

    /// <summary>Data records that stand in bundles as JSON, under the name of their class.</summary>
    public void AddRecord<T>() where T : Asset, new() => Add(typeof(T).Name, static input => input.ReadRecord<T>());

    /// <summary>A component that templates hold, under the name of its class.</summary>
    public void AddComponent<T>() where T : Component, new() => components.Add(typeof(T).Name, typeof(T));

    /// <summary>The class of what a type name stands for; none when the name is unknown.</summary>
    public Type? Find(string name) => types.GetValueOrDefault(name).Type;

    public EngineObject? Read(string name, AssetInput input)
    {
        if (!types.TryGetValue(name, out var type)) throw new InvalidDataException($"there is no asset type '{name}'");
        var made = type.Read(input);
        if (made is Asset { Name: "" } asset) asset.Name = input.Name;
        return made;
    }

    /// <summary>None when there is no such class. Those of the engine needn't be added.</summary>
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

    /// <summary>From now on the game finds it by its name, too.</summary>
    static Shader ReadShader(AssetInput input)
    {
        var shader = Shader.Parse(Utf8Text.Decode(input.Read()), input.Name);
        input.App.Renderer.Shaders.Add(shader);
        return shader;
    }
}
