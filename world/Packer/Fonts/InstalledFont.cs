namespace Vorn.Packing;

/// <summary>Resolves an "x.font" source, which contains the file name of a font installed on the system.</summary>
static class InstalledFont
{
    public const string Kind = "font";

    static readonly string[] Folders =
    [
        "/usr/share/fonts", "/usr/local/share/fonts", "/Library/Fonts",
        Environment.GetFolderPath(Environment.SpecialFolder.Fonts),
    ];

    public static string NameOf(Source source) => source.Text.Trim();

    public static string? Find(Source source) => Folders.Where(Directory.Exists)
        .SelectMany(folder => Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        .FirstOrDefault(file => Path.GetFileName(file) == NameOf(source));
}
