using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The back end's response to the version request.</summary>
public sealed class HttpRspInfo
{
    /// <summary>"success", "failed", or an error description.</summary>
    public string state = "";
    public string info = "";

    /// <summary>Text lines: the target version, its code line, then the files changed since the client's version.</summary>
    public string data = "";

    /// <summary>The content server's URL.</summary>
    public string url = "";

    /// <summary>The URL of the optional file list.</summary>
    public string opurl = "";
}

/// <summary>The changes in the target version: files to download and, after a "-" line, files to delete.</summary>
sealed class VersionChange
{
    const int HeadLines = 2;

    public string? Version { get; private init; }

    public string? CodeLine { get; private init; }

    /// <summary>True if there are lines after the header, even if none of them names a file.</summary>
    public bool HasFiles { get; private init; }

    public List<FileInfoData> ToAdd { get; } = [];

    public List<FileInfoData> ToDelete { get; } = [];

    public static VersionChange Read(string? data)
    {
        var lines = (data ?? "").Replace("\r", "").Split('\n');
        if (lines.Length < HeadLines) return new VersionChange();
        var change = new VersionChange
        {
            Version = lines[0].Length > 0 ? lines[0] : null,
            CodeLine = lines[1].Length > 0 ? lines[1] : null,
            HasFiles = lines.Length > HeadLines,
        };
        var part = change.ToAdd;
        foreach (var line in lines.Skip(HeadLines))
        {
            if (line == "-") part = change.ToDelete;
            else if (ReadFile(line) is { } file) part.Add(file);
        }
        return change;
    }

    static FileInfoData? ReadFile(string line)
    {
        var fields = line.Split(' ');
        if (fields.Length < 3 || !IsAllowedFileName(fields[0])) return null;
        return float.TryParse(fields[2], CultureInfo.InvariantCulture, out var size)
            ? new FileInfoData(fields[0], fields[1], size, EResType.Hot)
            : null;
    }

    /// <summary>Names are untrusted input: they must be writable paths and must not overwrite the client's own lists.</summary>
    static bool IsAllowedFileName(string name)
    {
        if (name.Length > 0 && !name.EndsWith("info.txt", StringComparison.OrdinalIgnoreCase) && name != SignedList.FileName
            && App.Current.Files.IsWritable(PathManager.BaseInfoPath + name)) return true;
        CustomDebug.LogError($"#hotRes '{name}' can't be the name of a file.");
        return false;
    }
}
