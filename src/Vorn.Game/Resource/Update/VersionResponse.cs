using System.Globalization;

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

/// <summary>
/// The files to download and to delete. Read from the back end's response, where a "-" line separates the two; with a publisher
/// key, <see cref="SignedVersion"/> computes them instead.
/// </summary>
sealed class VersionChange
{
    const int HeadLines = 2;

    public string? Version { get; private init; }

    public string? CodeLine { get; private init; }

    /// <summary>False skips the download step. For a response, true if it has any lines after the header.</summary>
    public bool HasFiles { get; init; }

    public List<FileInfoData> ToAdd { get; init; } = [];

    public List<FileInfoData> ToDelete { get; init; } = [];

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
        if (fields.Length < 3 || !float.TryParse(fields[2], CultureInfo.InvariantCulture, out var size)) return null;
        if (DownloadName.Normalize(fields[0]) is { } name) return new FileInfoData(name, fields[1], size, EResType.Hot);
        CustomDebug.LogError($"#hotRes Invalid file name '{fields[0]}'.");
        return null;
    }
}
