using System.Globalization;
using System.Text;

namespace Vorn.Core;

/// <summary>
/// The text of a file list: a line with the version, a line with a code, then a line with name, MD5 and kilobytes for each
/// file. Those behind a line "[op]" are optional.
/// </summary>
sealed class FileListText
{
    public const string OptionalMark = "[op]";

    const int HeadLines = 2;

    /// <summary>None when there are no files below the head.</summary>
    public string? Version { get; private init; }

    public FileInfoDic Hot { get; } = new();

    public FileInfoDic Optional { get; } = new();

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
            // Two fields are a line that broke off.
            if (fields.Length < 3 || fields[0].Length == 0) continue;
            part.Add(new FileInfoData(fields[0], fields[1], ReadSize(fields[2]), EResType.None));
        }
        return list;
    }

    /// <param name="version">The first line as it will stand there.</param>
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
