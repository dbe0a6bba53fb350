namespace Vorn.Packing;

/// <summary>
/// Resolves an "x.font" source, which lists file names of system fonts, one a line, in order of preference.
/// </summary>
static class InstalledFont
{
    public const string Kind = "font";

    static readonly string[] Folders =
    [
        "/usr/share/fonts", "/usr/local/share/fonts", "/Library/Fonts",
        Environment.GetFolderPath(Environment.SpecialFolder.Fonts),
    ];

    public static string[] NamesIn(Source source) =>
        source.Text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Returns the first font of the list that is installed, or null.</summary>
    public static string? Find(Source source)
    {
        var installed = Folders.Where(Directory.Exists)
            .SelectMany(static folder => Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
            .ToLookup(static file => Path.GetFileName(file));
        return NamesIn(source).SelectMany(name => installed[name]).FirstOrDefault();
    }
}
