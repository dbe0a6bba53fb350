namespace Vorn.Packing;

/// <summary>An error in a source file. Line and column are 1-based; line 0 means the whole file.</summary>
sealed record Problem(string Path, int Line, int Column, string Text)
{
    public override string ToString() => Line > 0 ? $"{Path}:{Line}:{Column}: {Text}" : $"{Path}: {Text}";
}

/// <summary>Aborts the packing of one source; the other sources are still processed.</summary>
sealed class SourceException(string text, int line = 0, int column = 1) : Exception(text)
{
    public int Line => line;
    public int Column => column;
}
