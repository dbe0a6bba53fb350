/*
 * Finds where a JSON value stands by locating its raw bytes inside the text that the document was
 * parsed from. This needs the document to refer to that same array, and works only for elements
 * reached through Root.
 */
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vorn.Packing;

/// <summary>A parsed JSON source that knows the line and column of each value.</summary>
sealed class LocatedJson : IDisposable
{
    readonly Source source;
    readonly byte[] text;
    readonly JsonDocument document;

    public LocatedJson(Source source)
    {
        this.source = source;
        text = JsonSource.ToStrictJson(source);
        document = JsonDocument.Parse(text);
    }

    public JsonElement Root => document.RootElement;

    /// <summary>Both count from 1; the column counts bytes.</summary>
    public (int Line, int Column) PositionOf(JsonElement value)
    {
        text.AsSpan().Overlaps(JsonMarshal.GetRawUtf8Value(value), out var offset);
        var before = text.AsSpan(0, offset);
        return (before.Count((byte)'\n') + 1, offset - before.LastIndexOf((byte)'\n'));
    }

    public SourceException Error(JsonElement at, string message)
    {
        var (line, column) = PositionOf(at);
        return new SourceException(message, line, column) { Path = source.Origin };
    }

    public void Dispose() => document.Dispose();
}
