using System.Text;

namespace Vorn.Packing;

/// <summary>
/// For each "include ID" in a shader, appends the file "ID.glsl" as a section "included ID". Appending keeps the line numbers
/// of the shader's own code.
/// </summary>
sealed class ShaderIncludes : ISourceCompiler
{
    const string Kind = "glsl", Keyword = "include ";

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources) => sources.ForEach("shader", shader => Expand(shader, sources));

    static void Expand(Source shader, SourceSet sources)
    {
        var lines = shader.Lines;
        var appended = new StringBuilder();
        for (var i = 0; i < lines.Length; i++)
        {
            if (!lines[i].StartsWith(Keyword, StringComparison.Ordinal)) continue;
            var id = lines[i][Keyword.Length..].Split("//")[0].Trim();
            if (sources.Find(id, Kind) is { } file) appended.Append($"\nincluded {id}\n  ").AppendJoin("\n  ", file.Lines);
            else sources.Problems.Add(shader.ProblemAt(i + 1, Keyword.Length + 1, $"There is no '{id}.{Kind}'."));
        }
        if (appended.Length > 0) sources.Rewrite(shader, [.. shader.Bytes, .. Encoding.UTF8.GetBytes(appended.ToString())]);
    }
}
