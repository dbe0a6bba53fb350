using System.Text;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Reports the newest content version and its differences from the client's version. Each version is a folder; the last one
/// by name is the newest.
/// </summary>
sealed class ContentVersions
{
    const string Platform = "android";

    /// <summary>A file list starts with two header lines: the version and the client flags.</summary>
    const int HeaderLines = 2;

    readonly string folder;
    readonly Func<string> baseUrl;

    /// <param name="baseUrl">Returns the web server's base URL, which is known only after it has started.</param>
    public ContentVersions(BackEnd backEnd, string folder, Func<string> baseUrl)
    {
        this.folder = Path.Combine(folder, Platform);
        this.baseUrl = baseUrl;
        backEnd.On("source.get_source_list", FindChanges);
    }

    ApiResponse FindChanges(IFormCollection form)
    {
        var versions = Directory.GetDirectories(folder).Select(static path => Path.GetFileName(path)!)
            .Where(static name => !name.EndsWith(".part", StringComparison.Ordinal)).Order(StringComparer.Ordinal).ToList();
        if (versions.Count == 0) return ApiResponse.Failed("no_version");
        var newest = versions[^1];
        // If the client's version is no longer stored, list every file; the client skips those it already has.
        var before = versions.Find(version => version == form["version"]);
        var newList = ReadList(newest);
        var oldList = before == null ? [] : ReadList(before).Skip(HeaderLines).ToArray();
        var url = $"{baseUrl()}/{Platform}";
        return ApiResponse.Success(FormatDiff(oldList, newList)) with
        {
            Url = url,
            OptionalListUrl = $"{url}/{newest}/optional/res/opinfo.txt",
        };
    }

    string[] ReadList(string version) =>
        [.. File.ReadLines(Path.Combine(folder, version, "hot", "res", "info.txt")).Where(static line => line != "[op]")];

    static string FormatDiff(string[] oldList, string[] newList)
    {
        var text = new StringBuilder();
        var kept = newList.Select(NameOf).ToHashSet();
        Add(newList.Take(HeaderLines));
        Add(newList.Skip(HeaderLines).Except(oldList));
        Add(["-"]);
        Add(oldList.Where(line => !kept.Contains(NameOf(line))));
        return text.ToString();

        void Add(IEnumerable<string> lines) => text.AppendJoin("", lines.Select(static line => line + "\r\n"));
    }

    static string NameOf(string line) => line.Split(' ')[0];
}
