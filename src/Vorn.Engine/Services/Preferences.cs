using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>
/// Key-value store for player settings. Reading a key as another type returns the fallback. Changes are saved atomically at
/// the end of the frame.
/// </summary>
public sealed class Preferences
{
    const string File = "preferences.json", BackupFile = "preferences.last.json";

    static readonly JsonWriterOptions Format = new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly IFileStore store;
    readonly Log log;
    readonly SortedDictionary<string, object> values = new(StringComparer.Ordinal);
    byte[]? loaded;
    bool changed;

    internal Preferences(IFileStore store, Log log)
    {
        this.store = store;
        this.log = log;
        try
        {
            loaded = Load(File);
        }
        catch (Exception e)
        {
            log.Error($"The preferences in {store.Path}/{File} can't be read; using the backup: {e.Message}");
            LoadBackup();
        }
    }

    public bool Has(string key) => values.ContainsKey(key);

    public int GetInt(string key, int fallback = 0) => values.GetValueOrDefault(key) is int value ? value : fallback;

    public float GetFloat(string key, float fallback = 0) => values.GetValueOrDefault(key) is float value ? value : fallback;

    public string GetString(string key, string fallback = "") => values.GetValueOrDefault(key) as string ?? fallback;

    public void SetInt(string key, int value) => Set(key, value);

    public void SetFloat(string key, float value)
    {
        // JSON cannot represent NaN or infinity, and such a value is always a bug.
        if (!float.IsFinite(value)) throw new ArgumentOutOfRangeException(nameof(value), $"Preference '{key}' can't be {value}.");
        Set(key, value);
    }

    public void SetString(string key, string value) => Set(key, value ?? "");

    /// <summary>Called once per frame.</summary>
    internal void Save()
    {
        if (!changed) return;
        // Cleared even if saving fails, so that the retry happens on the next change rather than every frame.
        changed = false;
        try
        {
            if (loaded != null) store.Write(BackupFile, loaded);
            loaded = null;
            store.Write(File, ToJson());
        }
        catch (Exception e)
        {
            log.Error($"The preferences can't be saved: {e.Message}");
        }
    }

    void Set(string key, object value)
    {
        if (value.Equals(values.GetValueOrDefault(key))) return;
        values[key] = value;
        changed = true;
    }

    void LoadBackup()
    {
        // The broken file may have been read in part.
        values.Clear();
        try
        {
            Load(BackupFile);
        }
        catch (Exception)
        {
            // The caller has already logged the error, and there is no older backup.
            values.Clear();
        }
    }

    byte[]? Load(string file)
    {
        if (store.Read(file) is not { } data) return null;
        using var json = JsonDocument.Parse(data);
        foreach (var member in json.RootElement.EnumerateObject())
        {
            if (ToValue(member.Value) is { } value) values[member.Name] = value;
        }
        return data;
    }

    /// <summary>A number with a decimal point or exponent is read as a float.</summary>
    static object? ToValue(JsonElement json) => json.ValueKind switch
    {
        JsonValueKind.String => json.GetString(),
        JsonValueKind.Number when json.TryGetInt32(out var integer) => integer,
        JsonValueKind.Number when float.IsFinite(json.GetSingle()) => json.GetSingle(),
        _ => null,
    };

    byte[] ToJson()
    {
        using var data = new MemoryStream();
        using (var json = new Utf8JsonWriter(data, Format))
        {
            json.WriteStartObject();
            foreach (var (key, value) in values)
            {
                json.WritePropertyName(key);
                if (value is string text) json.WriteStringValue(text);
                else json.WriteRawValue(ToNumber(value));
            }
            json.WriteEndObject();
        }
        return data.ToArray();
    }

    static string ToNumber(object value)
    {
        var text = Convert.ToString(value, CultureInfo.InvariantCulture)!;
        return value is int || text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0";
    }
}
