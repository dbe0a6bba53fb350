using System.Buffers.Binary;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>One asset in a bundle's manifest. The offset is relative to the end of the manifest.</summary>
readonly record struct BundleEntry(string Name, string Type, long Offset, int Length);

/// <summary>
/// The bundle file format: magic, version and manifest length as 32-bit little-endian integers, the manifest as JSON,
/// then the data of all assets.
/// </summary>
static class BundleFormat
{
    public const int HeaderLength = 12;

    // "VORN"
    const int Magic = 0x4E524F56;
    const int Version = 1;

    // An atlas of a thousand sprites needs about a tenth of this.
    const int MaxManifestLength = 1 << 20;

    public static void WriteHeader(Span<byte> header, int manifestLength)
    {
        if (manifestLength > MaxManifestLength) throw new InvalidDataException("The bundle has too many assets.");
        BinaryPrimitives.WriteInt32LittleEndian(header, Magic);
        BinaryPrimitives.WriteInt32LittleEndian(header[4..], Version);
        BinaryPrimitives.WriteInt32LittleEndian(header[8..], manifestLength);
    }

    /// <summary>Validates the header and returns the manifest's length.</summary>
    /// <param name="remaining">The number of bytes after the header.</param>
    public static int ReadHeader(ReadOnlySpan<byte> header, long remaining)
    {
        if (BinaryPrimitives.ReadInt32LittleEndian(header) != Magic) throw new InvalidDataException("it is not a bundle");
        var version = BinaryPrimitives.ReadInt32LittleEndian(header[4..]);
        if (version != Version) throw new InvalidDataException($"its version is {version}, not {Version}");
        var length = BinaryPrimitives.ReadInt32LittleEndian(header[8..]);
        var valid = length >= 0 && length <= Math.Min(remaining, MaxManifestLength);
        return valid ? length : throw new InvalidDataException("its manifest length is invalid");
    }

    public static byte[] WriteManifest(string id, IEnumerable<BundleEntry> entries)
    {
        using var text = new MemoryStream();
        // Relaxed escaping keeps Chinese names readable.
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

    /// <param name="dataLength">The number of bytes after the manifest.</param>
    public static (string Id, BundleEntry[] Entries) ReadManifest(ReadOnlyMemory<byte> text, long dataLength)
    {
        try
        {
            using var json = JsonDocument.Parse(text);
            var assets = json.RootElement.GetProperty("assets");
            var entries = new BundleEntry[assets.GetArrayLength()];
            var index = 0;
            foreach (var asset in assets.EnumerateArray()) entries[index++] = ReadEntry(asset, dataLength);
            return (ReadString(json.RootElement, "id"), entries);
        }
        // JsonElement throws these for a missing member or a value of the wrong type.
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
        return new BundleEntry(ReadString(asset, "name"), ReadString(asset, "type"), offset, length);
    }

    static string ReadString(JsonElement element, string member) =>
        element.GetProperty(member).GetString() ?? throw new FormatException();
}
