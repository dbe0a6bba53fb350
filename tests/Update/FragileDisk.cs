using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>What is left of what was written when the power went.</summary>
public enum Loss
{
    /// <summary>Only the program died.</summary>
    Nothing,

    /// <summary>All that wasn't synced.</summary>
    Everything,

    /// <summary>Names are as they were last; contents that weren't synced are empty.</summary>
    Contents,

    /// <summary>The same, but of the names the last changes are lost, too.</summary>
    ContentsAndLastNames,
}

/// <summary>A disk that dies at one of the operations that change it.</summary>
sealed class FragileDisk : IFileStore
{
    sealed class Content(byte[] data)
    {
        public byte[] Data = data, Synced = [];
    }

    readonly Lock door = new();
    // All names as they stood after each operation since the last sync.
    readonly List<Dictionary<string, Content>> steps = [];
    Dictionary<string, Content> names = [], synced = [];
    int operations;

    public string Path => "/disk";

    public long FreeSpace => long.MaxValue;

    /// <summary>The operation at which it dies, counted from 1; none for a good disk.</summary>
    public int? Death { get; init; }

    public int Operations => operations;

    public bool IsDead => operations >= Death;

    /// <summary>What the next start finds.</summary>
    public FragileDisk After(Loss loss, int? death = null)
    {
        var left = (loss switch
        {
            Loss.Everything => synced,
            Loss.ContentsAndLastNames when steps.Count > 0 => steps[steps.Count / 2],
            _ => names,
        }).ToDictionary(file => file.Key, file => new Content(loss == Loss.Nothing ? file.Value.Data : file.Value.Synced));
        foreach (var content in left.Values) content.Synced = content.Data;
        return new FragileDisk { Death = death, names = left, synced = new Dictionary<string, Content>(left) };
    }

    public bool Exists(string name)
    {
        lock (door) return names.ContainsKey(name);
    }

    public Stream? Open(string name)
    {
        lock (door) return names.TryGetValue(name, out var content) ? new MemoryStream(content.Data, writable: false) : null;
    }

    public byte[]? Read(string name)
    {
        lock (door) return names.GetValueOrDefault(name)?.Data;
    }

    public IReadOnlyList<string> List(string folder)
    {
        lock (door) return [.. names.Keys.Where(name => Lies(name, folder)).Order(StringComparer.Ordinal)];
    }

    public string? DiskPath(string name) => null;

    public void CreateFolder(string name) { }

    public NewFile Create(string name)
    {
        var draft = new MemoryStream();
        return new NewFile(draft, lasting => Change(() =>
        {
            var content = new Content(draft.ToArray());
            if (lasting) content.Synced = content.Data;
            names[name] = content;
            if (lasting) SyncFolder(name);
        }), () => { });
    }

    public void Append(string name, ReadOnlySpan<byte> data)
    {
        var more = data.ToArray();
        Change(() =>
        {
            if (!names.TryGetValue(name, out var content)) names[name] = content = new Content([]);
            content.Data = [.. content.Data, .. more];
        });
    }

    public void Move(string from, string to) => Change(() =>
    {
        names[to] = names[from];
        names.Remove(from);
    });

    public void Delete(string name) => Change(() =>
    {
        foreach (var file in names.Keys.Where(file => file == name || Lies(file, name)).ToArray()) names.Remove(file);
    });

    public void Sync(string name) => Change(() =>
    {
        if (names.TryGetValue(name, out var content)) content.Synced = content.Data;
        SyncFolder(name);
    });

    static bool Lies(string file, string folder) => folder.Length == 0 || file.StartsWith($"{folder}/", StringComparison.Ordinal);

    static string Folder(string name) => System.IO.Path.GetDirectoryName(name)!;

    void SyncFolder(string name)
    {
        var folder = Folder(name);
        synced = synced.Where(file => Folder(file.Key) != folder)
            .Concat(names.Where(file => Folder(file.Key) == folder)).ToDictionary();
        steps.Clear();
    }

    void Change(Action change)
    {
        lock (door)
        {
            operations++;
            if (IsDead) throw new IOException("The disk is gone.");
            change();
            steps.Add(new Dictionary<string, Content>(names));
        }
    }
}
