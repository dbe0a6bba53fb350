using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>Which unsynced writes a crash loses.</summary>
public enum Loss
{
    /// <summary>Only the process crashed; every write survives.</summary>
    Nothing,

    /// <summary>All unsynced contents and directory entries are lost.</summary>
    Everything,

    /// <summary>Directory entries survive; unsynced file contents are lost.</summary>
    Contents,

    /// <summary>Like <see cref="Contents"/>, but the most recent directory changes are lost too.</summary>
    ContentsAndLastNames,
}

/// <summary>An in-memory disk that fails at a chosen write operation, to simulate a crash or power cut.</summary>
sealed class FaultyDisk : IFileStore
{
    sealed class Content(byte[] data)
    {
        public byte[] Data = data, Synced = [];
    }

    readonly Lock gate = new();
    // A snapshot of the directory after each operation since the last sync.
    readonly List<Dictionary<string, Content>> snapshots = [];
    Dictionary<string, Content> names = [], synced = [];
    int operations;

    public string Path => "/disk";

    public long FreeSpace => long.MaxValue;

    /// <summary>The 1-based number of the first write operation that fails; null if the disk never fails.</summary>
    public int? FailAt { get; init; }

    public int Operations => operations;

    public bool HasFailed => operations >= FailAt;

    /// <summary>Returns the disk as the next start would find it.</summary>
    public FaultyDisk AfterCrash(Loss loss, int? failAt = null)
    {
        var surviving = (loss switch
        {
            Loss.Everything => synced,
            Loss.ContentsAndLastNames when snapshots.Count > 0 => snapshots[snapshots.Count / 2],
            _ => names,
        }).ToDictionary(file => file.Key, file => new Content(loss == Loss.Nothing ? file.Value.Data : file.Value.Synced));
        foreach (var content in surviving.Values) content.Synced = content.Data;
        return new FaultyDisk { FailAt = failAt, names = surviving, synced = new Dictionary<string, Content>(surviving) };
    }

    public bool Exists(string name)
    {
        lock (gate) return names.ContainsKey(name);
    }

    public Stream? Open(string name)
    {
        lock (gate) return names.TryGetValue(name, out var content) ? new MemoryStream(content.Data, writable: false) : null;
    }

    public byte[]? Read(string name)
    {
        lock (gate) return names.GetValueOrDefault(name)?.Data;
    }

    public IReadOnlyList<string> List(string folder)
    {
        lock (gate) return [.. names.Keys.Where(name => IsInFolder(name, folder)).Order(StringComparer.Ordinal)];
    }

    public string? DiskPath(string name) => null;

    public void CreateFolder(string name) { }

    public NewFile Create(string name)
    {
        var draft = new MemoryStream();
        return new NewFile(draft, durable => Change(() =>
        {
            var content = new Content(draft.ToArray());
            if (durable) content.Synced = content.Data;
            names[name] = content;
            if (durable) SyncFolder(name);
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
        foreach (var file in names.Keys.Where(file => file == name || IsInFolder(file, name)).ToArray()) names.Remove(file);
    });

    public void Sync(string name) => Change(() =>
    {
        if (names.TryGetValue(name, out var content)) content.Synced = content.Data;
        SyncFolder(name);
    });

    static bool IsInFolder(string file, string folder) =>
        folder.Length == 0 || file.StartsWith($"{folder}/", StringComparison.Ordinal);

    static string Folder(string name) => System.IO.Path.GetDirectoryName(name)!;

    void SyncFolder(string name)
    {
        var folder = Folder(name);
        synced = synced.Where(file => Folder(file.Key) != folder)
            .Concat(names.Where(file => Folder(file.Key) == folder)).ToDictionary();
        snapshots.Clear();
    }

    void Change(Action change)
    {
        lock (gate)
        {
            operations++;
            if (HasFailed) throw new IOException("The disk is gone.");
            change();
            snapshots.Add(new Dictionary<string, Content>(names));
        }
    }
}
