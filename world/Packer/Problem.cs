namespace Vorn.Packing;

/// <summary>What is wrong with a source. Lines and columns count from 1; line 0 stands for the whole file.</summary>
sealed record Problem(string Path, int Line, int Column, string Text)
{
    public override string ToString() => Line > 0 ? $"{Path}:{Line}:{Column}: {Text}" : $"{Path}: {Text}";
}

/// <summary>Ends the work on one source; the others go on.</summary>
sealed class SourceException(string text, int line = 0, int column = 1) : Exception(text)
{
    public int Line => line;
    public int Column => column;
}
