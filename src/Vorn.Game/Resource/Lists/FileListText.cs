using System.Globalization;
using System.Text;

namespace Vorn.Core;

/// <summary>
/// The text format of a file list: a version line, a <see cref="CodeLine"/>, then one line per file with its name, MD5 and
/// size in kilobytes. Files after the "[op]" line are optional.
/// </summary>
sealed class FileListText
{
    public const string OptionalMark = "[op]";

    const int HeadLines = 2;

    /// <summary>Null if there are no lines after the header.</summary>
    public string? Version { get; private init; }

    public FileInfoDic Hot { get; } = new();

    public FileInfoDic Optional { get; } = new();

    /// <summary>Returns a list file's text without its byte order mark; empty for a missing file.</summary>
    public static string Decode(byte[]? file) => Encoding.UTF8.GetString(file ?? []).TrimStart('\uFEFF');

    public static FileListText Read(string text)
    {
        var lines = text.Split('\n');
        if (lines.Length <= HeadLines) return new FileListText();
        var list = new FileListText { Version = lines[0].Split('|')[0] };
        var part = list.Hot;
        foreach (var line in lines.Skip(HeadLines))
        {
            var fields = line.Split(' ');
            if (fields.Length == 1 && line.Replace("\r", "") == OptionalMark) part = list.Optional;
            // Skip truncated lines and invalid names.
            if (fields.Length < 3 || DownloadName.Normalize(fields[0]) is not { } name) continue;
            part.Add(new FileInfoData(name, fields[1], ReadSize(fields[2]), EResType.None));
        }
        return list;
    }

    /// <param name="version">Written verbatim as the first line.</param>
    public static string Write(string version, string codeLine, FileInfoDic hot, FileInfoDic optional)
    {
        var text = new StringBuilder($"{version}\n{codeLine}\n");
        hot.GetWriteInfo(text);
        text.Append(OptionalMark).Append('\n');
        optional.GetWriteInfo(text);
        return text.ToString();
    }

    static float ReadSize(string text) =>
        float.TryParse(text.TrimEnd('\r'), NumberStyles.Float, CultureInfo.InvariantCulture, out var size) ? size : 0;
}
