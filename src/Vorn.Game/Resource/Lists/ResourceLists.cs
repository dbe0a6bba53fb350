namespace Vorn.Core;

/// <summary>The current load policy and the local file lists, which the hot update creates.</summary>
sealed class ResourceLists
{
    public int Policy { get; set; } = LoadResPolicy.InstalledWeb;

    public string ServerText { get; set; } = "";

    /// <summary>Indexed by <see cref="EPairType"/>.</summary>
    public IReadOnlyList<FileInfoDicPair> All { get; private set; } = [];

    /// <summary>Null before the lists are created, and for <see cref="EPairType.FromServer"/>.</summary>
    public FileInfoDicPair? this[EPairType type] => (int)type < All.Count ? All[(int)type] : null;

    public void Create() => All = [new(EPairType.Persistent), new(EPairType.InPackage), new(EPairType.TempPersistent)];

    public void Clear() => All = [];
}
