using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The back end's answer to which version is wanted.</summary>
public sealed class HttpRspInfo
{
    /// <summary>"success", "failed", or what else went wrong.</summary>
    public string state = "";
    public string info = "";

    /// <summary>Lines of text: the version, its code line, and what has changed since the client's version.</summary>
    public string data = "";

    /// <summary>Of the content server.</summary>
    public string url = "";

    /// <summary>Of the list of optional files.</summary>
    public string opurl = "";
}

/// <summary>What changes with the wanted version: files to fetch and, behind a line "-", files to delete.</summary>
sealed class VersionChange
{
    const int HeadLines = 2;

    public string? Version { get; private init; }

    public string? CodeLine { get; private init; }

    /// <summary>There are lines behind the head, even if no file is in them.</summary>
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
        if (fields.Length < 3 || !IsFileOfServer(fields[0])) return null;
        return float.TryParse(fields[2], CultureInfo.InvariantCulture, out var size)
            ? new FileInfoData(fields[0], fields[1], size, EResType.Hot)
            : null;
    }

    /// <summary>Names may come from anyone. The lists among the files are this program's own.</summary>
    static bool IsFileOfServer(string name)
    {
        if (name.Length > 0 && !name.EndsWith("info.txt", StringComparison.OrdinalIgnoreCase) && name != SignedList.FileName
            && App.Current.Files.IsWritable(PathManager.BaseInfoPath + name)) return true;
        CustomDebug.LogError($"#hotRes '{name}' can't be the name of a file.");
        return false;
    }
}
