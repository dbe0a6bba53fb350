using System.Text.Json;

namespace Vorn.Packing;

/// <summary>An error in a source file. Line and column are 1-based; line 0 means the whole file.</summary>
sealed record Problem(string Path, int Line, int Column, string Text)
{
    public override string ToString() => Line > 0 ? $"{Path}:{Line}:{Column}: {Text}" : $"{Path}: {Text}";

    public static Problem Describe(Source source, Exception e)
    {
        var text = e.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0];
        return e switch
        {
            SourceException error => error.ToProblem(source),
            JsonException { LineNumber: { } line, BytePositionInLine: { } column } =>
                source.ProblemAt((int)line + 1, (int)column + 1, text),
            _ => source.ProblemAt(0, 0, text),
        };
    }
}

/// <summary>Aborts the packing of one source; the other sources are still processed.</summary>
sealed class SourceException(string text, int line = 0, int column = 1) : Exception(text)
{
    public int Line => line;
    public int Column => column;

    /// <summary>The file that line and column refer to; null for the source that is being packed.</summary>
    public string? Path { get; init; }

    public Problem ToProblem(Source source) =>
        Path == null ? source.ProblemAt(line, column, Message) : new Problem(Path, line, column, Message);
}
