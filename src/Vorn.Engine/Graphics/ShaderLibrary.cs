namespace Vorn.Engine;

/// <summary>Looks up shaders by name: built-in shaders and those loaded from bundles.</summary>
public sealed class ShaderLibrary
{
    public const string Interface = "Interface", Diffuse = "Diffuse", Transparent = "Transparent", Copy = "Copy";
    public const string Fxaa = "Fxaa";

    readonly Dictionary<string, Shader> byName = [];

    internal ShaderLibrary() { }

    /// <summary>Replaces any shader with the same name.</summary>
    public void Add(Shader shader) => byName[shader.Name] = shader;

    public Shader? Find(string name)
    {
        if (byName.TryGetValue(name, out var shader) && shader.Exists()) return shader;
        shader = ReadBuiltIn(name);
        if (shader != null) Add(shader);
        return shader;
    }

    /// <param name="extension">".shader", or ".glsl" for an include.</param>
    internal static string? BuiltInText(string name, string extension = ".shader")
    {
        // The build names a resource in a subfolder with the platform's separator.
        var resource = name.Replace('/', Path.DirectorySeparatorChar) + extension;
        using var text = typeof(ShaderLibrary).Assembly.GetManifestResourceStream(resource);
        if (text == null) return null;
        using var reader = new StreamReader(text);
        return reader.ReadToEnd();
    }

    internal static Shader? ReadBuiltIn(string name) => BuiltInText(name) is { } text ? Shader.Parse(text, name) : null;
}
