using System.Buffers.Binary;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>One asset of a bundle. Its offset counts from the end of the manifest.</summary>
readonly record struct BundleEntry(string Name, string Type, long Offset, int Length);

/// <summary>
/// The container of assets: magic, version and the manifest's length as 32-bit little-endian numbers, the manifest as JSON,
/// then the data of all assets.
/// </summary>
static class BundleFormat
{
    public const int HeadLength = 12;

    // "VORN"
    const int Magic = 0x4E524F56;
    const int Version = 1;

    // An atlas of a thousand sprites needs a tenth of it.
    const int LongestManifest = 1 << 20;

    public static void WriteHead(Span<byte> head, int manifestLength)
    {
        if (manifestLength > LongestManifest) throw new InvalidDataException("A bundle can't hold so many assets.");
        BinaryPrimitives.WriteInt32LittleEndian(head, Magic);
        BinaryPrimitives.WriteInt32LittleEndian(head[4..], Version);
        BinaryPrimitives.WriteInt32LittleEndian(head[8..], manifestLength);
    }

    /// <summary>Answers the manifest's length.</summary>
    /// <param name="left">How many bytes follow the head.</param>
    public static int ReadHead(ReadOnlySpan<byte> head, long left)
    {
        if (BinaryPrimitives.ReadInt32LittleEndian(head) != Magic) throw new InvalidDataException("it is no bundle");
        var version = BinaryPrimitives.ReadInt32LittleEndian(head[4..]);
        if (version != Version) throw new InvalidDataException($"its version is {version}, not {Version}");
        var length = BinaryPrimitives.ReadInt32LittleEndian(head[8..]);
        var valid = length >= 0 && length <= Math.Min(left, LongestManifest);
        return valid ? length : throw new InvalidDataException("its manifest has no valid length");
    }

    public static byte[] WriteManifest(string id, IEnumerable<BundleEntry> entries)
    {
        using var text = new MemoryStream();
        // Chinese names stay readable.
        var options = new JsonWriterOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
        using (var json = new Utf8JsonWriter(text, options))
        {
            json.WriteStartObject();
            json.WriteString("id", id);
            json.WriteStartArray("assets");
            foreach (var entry in entries)
            {
                json.WriteStartObject();
                json.WriteString("name", entry.Name);
                json.WriteString("type", entry.Type);
                json.WriteNumber("offset", entry.Offset);
                json.WriteNumber("length", entry.Length);
                json.WriteEndObject();
            }
            json.WriteEndArray();
            json.WriteEndObject();
        }
        return text.ToArray();
    }

    /// <param name="dataLength">How many bytes follow the manifest.</param>
    public static (string Id, BundleEntry[] Entries) ReadManifest(ReadOnlyMemory<byte> text, long dataLength)
    {
        try
        {
            using var json = JsonDocument.Parse(text);
            var assets = json.RootElement.GetProperty("assets");
            var entries = new BundleEntry[assets.GetArrayLength()];
            var at = 0;
            foreach (var asset in assets.EnumerateArray()) entries[at++] = ReadEntry(asset, dataLength);
            return (Text(json.RootElement, "id"), entries);
        }
        // What a JSON value throws when it is not what it's asked for.
        catch (Exception e) when (e is JsonException or InvalidOperationException or KeyNotFoundException or FormatException)
        {
            throw new InvalidDataException("its manifest is broken", e);
        }
    }

    static BundleEntry ReadEntry(JsonElement asset, long dataLength)
    {
        var offset = asset.GetProperty("offset").GetInt64();
        var length = asset.GetProperty("length").GetInt32();
        if (offset < 0 || length < 0 || offset > dataLength - length) throw new FormatException();
        return new BundleEntry(Text(asset, "name"), Text(asset, "type"), offset, length);
    }

    static string Text(JsonElement element, string member) =>
        element.GetProperty(member).GetString() ?? throw new FormatException();
}
