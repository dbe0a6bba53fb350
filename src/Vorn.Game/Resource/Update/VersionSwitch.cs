using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Exchanges the files of one version for those of the next, all of them or none.</summary>
static class VersionSwitch
{
    /// <returns>False when the disk refused. It may be tried again.</returns>
    public static bool Try(string version, VersionChange change)
    {
        try
        {
            Prepare(version, change).Commit();
            Publisher.Instance.OnVersionInForce();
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
        var used = PathManager.BaseInfoPath;
        var held = LoadResPolicy.FindPairByType(EPairType.Persistent)!;
        foreach (var file in LoadResPolicy.FindPairByType(EPairType.TempPersistent)!.GetHotInfoDic.All)
        {
            if (files.Exists(file.TempFilePath)) journal.Move(file.TempFilePath, used + file.RelatePath);
        }
        LoadResPolicy.SaveTempToPersistent();
        foreach (var name in FindSurplus(change))
        {
            held.Forget(name);
            if (files.Exists(used + name)) journal.Delete(used + name);
        }
        held.UpdateVersion(version);

        if (files.Exists(PathManager.TempInfoPath + ResFileManager.opinfoName))
        {
            journal.Move(PathManager.TempInfoPath + ResFileManager.opinfoName, PathManager.CndOpInfo());
        }
        Replace(PathManager.BaseHotInfo(), held.ToFile());
        if (Publisher.Instance.ComingList is { } list)
        {
            Replace(used + SignedList.FileName, list.File);
            Replace(Publisher.SerialPath, Encoding.UTF8.GetBytes($"{list.Serial}"));
        }
        return journal;

        void Replace(string path, byte[] content)
        {
            if (files.Read(path).AsSpan().SequenceEqual(content)) return;
            var draft = $"{PathManager.TempInfoPath}new-{Path.GetFileName(path)}";
            files.Write(draft, content, lasting: true);
            journal.Move(draft, path);
        }
    }

    /// <summary>What the version drops, and downloads that would stand before the very same installed file.</summary>
    static IEnumerable<string> FindSurplus(VersionChange change)
    {
        var added = change.ToAdd.Select(static file => file.RelatePath).ToHashSet();
        var dropped = change.ToDelete.Where(file =>
            !added.Contains(file.RelatePath) && Publisher.Instance.ComingList?.Find(file.RelatePath) == null);
        var installed = change.ToAdd.Where(static file =>
            LoadResPolicy.GetNeedDownPathType(file) is ENeedDownResPathType.InPackageHot or ENeedDownResPathType.InPackageOp);
        return dropped.Concat(installed).Select(static file => file.RelatePath);
    }
}
