using System.Text.Json.Nodes;
using Vorn.UI;

namespace Vorn.Packing;

/// <summary>
/// Refuses element templates, and shaders of UI materials, that the style doesn't list. The game loads them with the style, and
/// looks for no others when it builds a panel.
/// </summary>
sealed class UiStyleCheck : ISourceCompiler
{
    const string StyleKind = $"{nameof(StyleContent)}.json", TemplateFolder = "ui/style/", MaterialFolder = "ui/mat/";

    public IReadOnlyList<string> Kinds => [];

    public void Compile(SourceSet sources) => sources.ForEach(StyleKind, style =>
    {
        var content = JsonSource.Parse(style);
        var templates = NamesIn(content, nameof(StyleContent.styleContentList));
        sources.ForEach("template.json", template =>
        {
            if (!template.Path.StartsWith(TemplateFolder, StringComparison.Ordinal) || templates.Contains(template.Name)) return;
            throw new SourceException(Describe(template.Name, nameof(StyleContent.styleContentList), style));
        });
        var bundles = NamesIn(content, nameof(StyleContent.depShaderPaths));
        sources.ForEach("material.json", material =>
        {
            if (material.Path.StartsWith(MaterialFolder, StringComparison.Ordinal)) CheckShader(material, style, bundles);
        });
    });

    static HashSet<string> NamesIn(JsonNode? content, string list) =>
        [.. content?[list]?.AsArray().GetValues<string>() ?? []];

    static void CheckShader(Source material, Source style, HashSet<string> bundles)
    {
        using var json = new LocatedJson(material);
        // A built-in shader has no folder in its name, and no bundle.
        if (!json.Root.TryGetProperty("shader", out var shader) || !shader.ToString().Contains('/')) return;
        var bundle = shader.ToString().Split('#')[0] + PlainBundle.Extension;
        if (bundles.Contains(bundle)) return;
        throw json.Error(shader, Describe(bundle, nameof(StyleContent.depShaderPaths), style));
    }

    static string Describe(string name, string list, Source style) => $"Add \"{name}\" to '{list}' in {style.Path}.";
}
