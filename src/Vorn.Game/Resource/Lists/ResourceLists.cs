namespace Vorn.Core;

/// <summary>The policy in force and the lists of the local places, which the hot update makes.</summary>
sealed class ResourceLists
{
    public int Policy { get; set; } = 3;

    public string ServerText { get; set; } = "";

    /// <summary>In the order of <see cref="EPairType"/>.</summary>
    public IReadOnlyList<FileInfoDicPair> All { get; private set; } = [];

    /// <summary>None before the lists are made, and for what the server has.</summary>
    public FileInfoDicPair? this[EPairType type] => (int)type < All.Count ? All[(int)type] : null;

    public void Make() => All = [new(EPairType.Persistent), new(EPairType.InPackage), new(EPairType.TempPersistent)];

    public void Drop() => All = [];
}
