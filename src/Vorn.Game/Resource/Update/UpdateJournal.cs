using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Moves and deletes a set of files atomically, even across a crash or power loss. All steps are written to a journal file
/// before the first is applied; while that file exists, the changes are incomplete. Its first line is the hash of the rest.
/// </summary>
sealed class UpdateJournal
{
    const char Separator = '\t';

    // Names from file lists can't contain tabs or line breaks, so no escaping is needed.
    readonly List<string> steps = [];

    /// <summary>Steps store paths relative to this folder, whose location may change between runs.</summary>
    static string Root => $"{App.Current.Files.PersistentPath}/";

    static string JournalPath => $"{Root}update.txt";

    public bool IsEmpty => steps.Count == 0;

    /// <summary>The source file must already be flushed to disk.</summary>
    public void Move(string from, string to) => steps.Add($"{from[Root.Length..]}{Separator}{to[Root.Length..]}");

    public void Delete(string path) => steps.Add(path[Root.Length..]);

    /// <exception cref="IOException">A disk operation failed. The commit can be retried.</exception>
    public void Commit()
    {
        if (IsEmpty) return;
        var text = string.Join('\n', steps);
        App.Current.Files.Write(JournalPath, Encoding.UTF8.GetBytes($"{Hash(text)}\n{text}"), durable: true);
        Finish();
    }

    /// <summary>
    /// Applies the journal committed in this or an earlier run. Steps are idempotent. A damaged journal is dropped: the update
    /// that follows compares all files with their lists anyway.
    /// </summary>
    public static void Finish()
    {
        var files = App.Current.Files;
        if (files.ReadText(JournalPath) is not { } text) return;
        if (text.Split('\n', 2) is [var hash, var steps] && hash == Hash(steps)) Apply(steps);
        else CustomDebug.LogWarning($"#hotRes '{JournalPath}' is damaged and ignored.");
        files.Delete(JournalPath);
        files.Sync(JournalPath);
    }

    static void Apply(string text)
    {
        var files = App.Current.Files;
        var steps = text.Split('\n').Select(static line => Array.ConvertAll(line.Split(Separator), static name => Root + name))
            .ToLookup(static step => step.Length);
        foreach (var step in steps[2])
        {
            if (files.Exists(step[0])) files.Move(step[0], step[1]);
        }
        // Sync destination folders before source folders, or a crash could leave a file in neither.
        Sync(steps[2].Select(static step => step[1]));
        Sync(steps[2].Select(static step => step[0]));
        // The new version may have a folder with the name of an old file.
        foreach (var step in steps[1].Where(step => files.Exists(step[0]))) files.Delete(step[0]);
        Sync(steps[1].Select(static step => step[0]));
    }

    static string Hash(string text) => FileChecksum.Of(Encoding.UTF8.GetBytes(text)).Hash;

    static void Sync(IEnumerable<string> changed)
    {
        // Syncing one file syncs its whole folder.
        foreach (var path in changed.DistinctBy(Path.GetDirectoryName)) App.Current.Files.Sync(path);
    }
}
