using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The actual checksums of the local files. Every file is read at every start, because sizes and timestamps reveal neither
/// damage nor a careful swap. Worker threads do the reading while the update waits for its first responses.
/// </summary>
sealed class FileSurvey
{
    const int MaxWorkers = 4;

    readonly Dictionary<(EPairType Location, string Name), int> indices = [];
    // Each element is written by one worker, and read only after Completion.
    readonly FileChecksum?[] checksums;

    public FileSurvey()
    {
        var paths = new List<string[]>();
        foreach (var location in (EPairType[])[EPairType.InPackage, EPairType.Persistent, EPairType.TempPersistent])
        {
            foreach (var name in NamesIn(location))
            {
                indices.Add((location, name), paths.Count);
                paths.Add(PathsOf(location, name));
            }
        }
        checksums = new FileChecksum?[paths.Count];
        var app = App.Current;
        var workers = Math.Clamp(Environment.ProcessorCount / 2, 1, MaxWorkers);
        Completion = Task.WhenAll(Enumerable.Range(0, workers).Select(first => app.RunInBackground(() =>
        {
            for (var i = first; i < paths.Count; i += workers) checksums[i] = Hash(app.Files, paths[i]);
            return true;
        })));
    }

    public Task Completion { get; }

    /// <summary>Returns null if the file is missing or unreadable.</summary>
    public FileChecksum? Find(EPairType location, string name) =>
        indices.TryGetValue((location, name), out var index) ? checksums[index] : null;

    /// <summary>
    /// Returns the names on the location's list. The download folder also has loose images, which no list names, and all its
    /// other files if the list is damaged.
    /// </summary>
    public static IEnumerable<string> NamesIn(EPairType location)
    {
        var listed = LoadResPolicy.FindPairByType(location)?.Names ?? [];
        if (location != EPairType.Persistent) return listed;
        var folder = PathManager.BaseInfoPath;
        return listed.Union(App.Current.Files.List(folder).Select(path => path[folder.Length..]));
    }

    static string[] PathsOf(EPairType location, string name) => location switch
    {
        // Installed scripts are stored among the built-in files.
        EPairType.InPackage => [PathManager.GetDataDownPath(name), PathManager.GetResourcesDownPath(name)],
        EPairType.Persistent => [PathManager.BaseInfoPath + name],
        _ => [PathManager.TempInfoPath + name],
    };

    /// <summary>Hashes the first of the files that exists.</summary>
    static FileChecksum? Hash(Files files, string[] paths)
    {
        try
        {
            using var content = paths.Select(files.Open).FirstOrDefault(static stream => stream != null);
            return content == null ? null : FileChecksum.Of(content);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            return null;
        }
    }
}
