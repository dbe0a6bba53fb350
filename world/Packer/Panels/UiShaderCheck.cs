using Vorn.UI;

namespace Vorn.Packing;

/// <summary>
/// Refuses a UI material whose shader the style doesn't list. The game loads these materials without dependencies, so only the
/// shaders that it has loaded with the style are found.
/// </summary>
sealed class UiShaderCheck : ISourceCompiler
{
    const string StyleKind = $"{nameof(StyleContent)}.json", MaterialFolder = "ui/mat/";

    public IReadOnlyList<string> Kinds => [];

    public void Compile(SourceSet sources) => sources.ForEach(StyleKind, style =>
    {
        var listed = JsonSource.Parse(style)?[nameof(StyleContent.depShaderPaths)]?.AsArray() ?? [];
        var bundles = listed.GetValues<string>().ToHashSet();
        sources.ForEach("material.json", material =>
        {
            if (material.Path.StartsWith(MaterialFolder, StringComparison.Ordinal)) Check(material, style, bundles);
        });
    });

    static void Check(Source material, Source style, HashSet<string> bundles)
    {
        using var json = new LocatedJson(material);
        // A built-in shader has no folder in its name, and no bundle.
        if (!json.Root.TryGetProperty("shader", out var shader) || !shader.ToString().Contains('/')) return;
        var bundle = shader.ToString().Split('#')[0] + PlainBundle.Extension;
        if (bundles.Contains(bundle)) return;
        throw json.Error(shader, $"Add \"{bundle}\" to '{nameof(StyleContent.depShaderPaths)}' in {style.Path}.");
    }
}
