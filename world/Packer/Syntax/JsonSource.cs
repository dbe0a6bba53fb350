/*
 * Makes hand-written JSON strict by overwriting bytes in place, then lets System.Text.Json do the
 * parsing. Both Pack and Parse start with ToStrictJson, so they accept the same comments and
 * commas and reject the same mistakes.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>Reads hand-written JSON, which may have comments and trailing commas.</summary>
static class JsonSource
{
    /// <summary>
    /// The parser's default limit is 64 levels.
    /// </summary>
    const int MaxNesting = 256;

    /// <summary>Validates the source as an asset of the given type and returns it minified.</summary>
    public static byte[] Pack(Source source, string type, PackContext context)
    {
        // The check gets this text, not the minified one, because only here do positions still
        // match the source.
        var text = ToStrictJson(source);
        context.Check(source, type, text);
        using var json = JsonDocument.Parse(text, new JsonDocumentOptions { MaxDepth = MaxNesting });
        using var packed = new MemoryStream();
        var writing = new JsonWriterOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, MaxDepth = MaxNesting };
        using (var writer = new Utf8JsonWriter(packed, writing)) json.RootElement.WriteTo(writer);
        return packed.ToArray();
    }

    public static JsonNode? Parse(Source source) => JsonNode.Parse(ToStrictJson(source));

    /// <summary>Returns strict JSON. Comments and trailing commas become spaces, which preserves error positions.</summary>
    public static byte[] ToStrictJson(Source source)
    {
        // A copy, since the loop overwrites bytes and the source must keep its own.
        var text = source.TextBytes.AsSpan().ToArray();
        var comma = -1;
        for (var i = 0; i < text.Length; i++)
        {
            var character = (char)text[i];
            if (character == '/' && CommentLength(text.AsSpan(i)) is var length and > 0)
            {
                Blank(text.AsSpan(i, length));
                i += length - 1;
                continue;
            }
            if (character is '}' or ']' && comma >= 0) text[comma] = (byte)' ';
            if (character == ',') comma = i;
            else if (!char.IsWhiteSpace(character)) comma = -1;
            // Jumps to the closing quote, so that slashes, commas and brackets inside a string
            // stay untouched.
            if (character == '"') i = EndOfString(text, i);
        }
        // Parsed only to throw on what is still invalid, including duplicate property names.
        JsonDocument.Parse(text, new JsonDocumentOptions { MaxDepth = MaxNesting, AllowDuplicateProperties = false }).Dispose();
        return text;
    }

    static int EndOfString(byte[] text, int start)
    {
        // A backslash skips the byte after it too, so an escaped quote does not end the string.
        var i = start + 1;
        while (i < text.Length && text[i] != '"') i += text[i] == '\\' ? 2 : 1;
        return i;
    }

    static int CommentLength(ReadOnlySpan<byte> text)
    {
        if (text.StartsWith("//"u8)) return text.IndexOf((byte)'\n') is var end and >= 0 ? end : text.Length;
        return text.StartsWith("/*"u8) ? text.IndexOf("*/"u8) + 2 : 0;
    }

    static void Blank(Span<byte> comment)
    {
        foreach (ref var character in comment)
        {
            if (character != '\n') character = (byte)' ';
        }
    }
}
