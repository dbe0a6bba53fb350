namespace Vorn.Engine;

/// <summary>
/// Images, fonts and text files that ship in the package as plain files, so they are available before any bundle is.
/// They are addressed by path without extension, such as "Loading/hot_tip". A file in the folder of the user's
/// language, such as "Chinese/Loading/hot_tip", takes precedence.
/// </summary>
public sealed class BuiltInAssets
{
    readonly App app;

    internal BuiltInAssets(App app) => this.app = app;

    /// <summary>The user's choice; null for the device's language.</summary>
    public DeviceLanguage? Language { get; set; }

    DeviceLanguage LanguageFolder => (Language ?? app.Device.Language) switch
    {
        DeviceLanguage.ChineseSimplified or DeviceLanguage.ChineseTraditional => DeviceLanguage.Chinese,
        var language => language,
    };

    /// <summary>Loads a new instance, which the caller must destroy. Returns null if the package has no such file.</summary>
    /// <typeparam name="T">Texture2D, Font or DataFile.</typeparam>
    public T? Find<T>(string path) where T : Asset
    {
        var file = app.Files.ReadBuiltIn($"{LanguageFolder}/{path}") ?? app.Files.ReadBuiltIn(path);
        if (file == null) return null;
        var asset = Read(typeof(T), file, path);
        if (asset != null) asset.Name = Path.GetFileName(path);
        return (T?)asset;
    }

    Asset? Read(Type type, byte[] file, string path)
    {
        if (type == typeof(Texture2D)) return app.Images.Decode(file, path);
        if (type == typeof(Font)) return Font.Read(file);
        if (type == typeof(DataFile)) return new DataFile(file);
        throw new NotSupportedException($"{type.Name} is not a built-in asset type.");
    }
}
