using System.Text;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Tells clients which version of the content they need, and what has changed since theirs. Each version is a folder; the
/// last one by name is the newest.
/// </summary>
sealed class ContentVersions
{
    const string Platform = "android";

    /// <summary>The version and a code for the client stand above the files.</summary>
    const int HeadLines = 2;

    readonly string folder;
    readonly Func<string> address;

    /// <param name="address">Of the web server, which is known once it runs.</param>
    public ContentVersions(BackEnd backEnd, string folder, Func<string> address)
    {
        this.folder = Path.Combine(folder, Platform);
        this.address = address;
        backEnd.On("source.get_source_list", FindChanges);
    }

    Answer FindChanges(IFormCollection form)
    {
        var versions = Directory.GetDirectories(folder).Select(static path => Path.GetFileName(path)!)
            .Where(static name => !name.EndsWith(".part", StringComparison.Ordinal)).Order(StringComparer.Ordinal).ToList();
        if (versions.Count == 0) return Answer.Failed("no_version");
        var newest = versions[^1];
        // One that is long gone has nothing in common with the newest. The client passes over the files that it has.
        var before = versions.Find(version => version == form["version"]);
        var wanted = ReadList(newest);
        var held = before == null ? [] : ReadList(before).Skip(HeadLines).ToArray();
        var url = $"{address()}/{Platform}";
        return Answer.Success(Describe(held, wanted)) with
        {
            Url = url,
            LateListUrl = $"{url}/{newest}/optional/res/opinfo.txt",
        };
    }

    string[] ReadList(string version) =>
        [.. File.ReadLines(Path.Combine(folder, version, "hot", "res", "info.txt")).Where(static line => line != "[op]")];

    static string Describe(string[] held, string[] wanted)
    {
        var text = new StringBuilder();
        var kept = wanted.Select(NameOf).ToHashSet();
        Add(wanted.Take(HeadLines));
        Add(wanted.Skip(HeadLines).Except(held));
        Add(["-"]);
        Add(held.Where(line => !kept.Contains(NameOf(line))));
        return text.ToString();

        void Add(IEnumerable<string> lines) => text.AppendJoin("", lines.Select(static line => line + "\r\n"));
    }

    static string NameOf(string line) => line.Split(' ')[0];
}
