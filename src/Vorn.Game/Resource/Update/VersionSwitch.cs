/*
 * Installs a downloaded version. Try has Prepare gather the file moves and deletes in a journal,
 * which one Commit carries out, and notifies the publisher only after that. Prepare updates the
 * persistent file list in memory first and stages its serialized form last, so the list installed
 * with the files already carries the removals and the new version.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Atomically replaces the current version's files with those of the next version.</summary>
static class VersionSwitch
{
    /// <returns>False on a disk error. The switch can be retried.</returns>
    public static bool Try(string version, VersionChange change)
    {
        try
        {
            Prepare(version, change).Commit();
            Publisher.Instance.OnVersionActivated();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"#hotRes Version {version} can't be written: {e.Message}");
            return false;
        }
    }

    static UpdateJournal Prepare(string version, VersionChange change)
    {
        var journal = new UpdateJournal();
        var files = App.Current.Files;
        var downloadFolder = PathManager.BaseInfoPath;
        var persistent = LoadResPolicy.FindPairByType(EPairType.Persistent)!;
        foreach (var file in LoadResPolicy.FindPairByType(EPairType.TempPersistent)!.GetHotInfoDic.All)
        {
            // A listed file that has no copy in the temp folder adds no move.
            if (files.Exists(file.TempFilePath)) journal.Move(file.TempFilePath, downloadFolder + file.RelatePath);
        }
        LoadResPolicy.SaveTempToPersistent();
        // The sequence is lazy: GetNeedDownPathType runs inside this loop, after
        // SaveTempToPersistent and in between the removals.
        foreach (var name in FindObsolete(change))
        {
            persistent.RemoveEntry(name);
            if (files.Exists(downloadFolder + name)) journal.Delete(downloadFolder + name);
        }
        persistent.UpdateVersion(version);

        foreach (var name in (string[])[ResFileManager.opinfoName, ResFileManager.infoName])
        {
            var staged = PathManager.TempInfoPath + name;
            if (files.Exists(staged)) journal.Move(staged, downloadFolder + name);
        }
        Replace(PathManager.BaseHotInfo(), persistent.ToFile());
        if (Publisher.Instance.PendingList is { } list)
        {
            Replace(downloadFolder + SignedList.FileName, list.File);
            Replace(Publisher.AcceptedPath, list.File);
            if (files.Exists(Publisher.OldSerialPath)) journal.Delete(Publisher.OldSerialPath);
        }
        return journal;

        void Replace(string path, byte[] content)
        {
            // Unchanged content adds neither a write nor a move. A null array counts as empty
            // here.
            if (files.Read(path).AsSpan().SequenceEqual(content)) return;
            // The prefix keeps this copy apart from a downloaded list of the same name in that
            // folder. The bytes are written before the move that relies on them is added.
            var stagedPath = $"{PathManager.TempInfoPath}new-{Path.GetFileName(path)}";
            files.Write(stagedPath, content, durable: true);
            journal.Move(stagedPath, path);
        }
    }

    /// <summary>Returns the files the version deletes, and downloads that would shadow an up-to-date installed file.</summary>
    static IEnumerable<string> FindObsolete(VersionChange change)
    {
        // A name in both lists counts as added: with a and b to add, and b and c to delete, only c
        // is dropped.
        var added = change.ToAdd.Select(static file => file.RelatePath).ToHashSet();
        var dropped = change.ToDelete.Where(file => !added.Contains(file.RelatePath));
        var installed = change.ToAdd.Where(static file =>
            LoadResPolicy.GetNeedDownPathType(file) is ENeedDownResPathType.InPackageHot or ENeedDownResPathType.InPackageOp);
        return dropped.Concat(installed).Select(static file => file.RelatePath);
    }
}
