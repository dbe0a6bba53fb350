using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vorn.Packing;

/// <summary>JSON as people write it: with comments, and with a comma behind the last member.</summary>
static class JsonSource
{
    const int Depth = 256;

    /// <summary>Checks it as an asset of a type and answers it without all that only people need.</summary>
    public static byte[] Pack(Source source, string type, PackContext context)
    {
        var text = Plain(source);
        context.Check(source, type, text);
        using var json = JsonDocument.Parse(text, new JsonDocumentOptions { MaxDepth = Depth });
        using var packed = new MemoryStream();
        var writing = new JsonWriterOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, MaxDepth = Depth };
        using (var writer = new Utf8JsonWriter(packed, writing)) json.RootElement.WriteTo(writer);
        return packed.ToArray();
    }

    /// <summary>The same text as strict JSON: what doesn't belong there is blank, so that places stay the same.</summary>
    public static byte[] Plain(Source source)
    {
        var text = source.Bytes.AsSpan().ToArray();
        if (text.AsSpan().StartsWith("\uFEFF"u8)) text.AsSpan(0, 3).Fill((byte)' ');
        var comma = -1;
        for (var i = 0; i < text.Length; i++)
        {
            var character = (char)text[i];
            if (character == '/' && CommentAt(text.AsSpan(i)) is var length and > 0)
            {
                Blank(text.AsSpan(i, length));
                i += length - 1;
                continue;
            }
            if (character is '}' or ']' && comma >= 0) text[comma] = (byte)' ';
            if (character == ',') comma = i;
            else if (!char.IsWhiteSpace(character)) comma = -1;
            if (character == '"') i = EndOfString(text, i);
        }
        JsonDocument.Parse(text, new JsonDocumentOptions { MaxDepth = Depth, AllowDuplicateProperties = false }).Dispose();
        return text;
    }

    static int EndOfString(byte[] text, int start)
    {
        var i = start + 1;
        while (i < text.Length && text[i] != '"') i += text[i] == '\\' ? 2 : 1;
        return i;
    }

    static int CommentAt(ReadOnlySpan<byte> text)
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
