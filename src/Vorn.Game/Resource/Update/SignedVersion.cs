using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A version as its publisher signed it. Nothing here comes from the back end's unsigned response.</summary>
/// <param name="required">The entries of "info.txt", which the signed list covers.</param>
/// <param name="optional">The entries of "opinfo.txt", which the signed list covers.</param>
sealed class SignedVersion(SignedList signed, FileInfoDic required, FileInfoDic optional)
{
    /// <summary>
    /// Reduces the local lists to the files whose content belongs to this version, so that loaders find no others. Only the
    /// lists in memory change; the disk is left to <see cref="VersionSwitch"/>.
    /// </summary>
    /// <param name="survey">Must be complete.</param>
    /// <returns>The files to download and the downloads to delete.</returns>
    public VersionChange Reconcile(FileSurvey survey)
    {
        var listed = LoadResPolicy.FindPairByType(EPairType.Persistent)!.Names.ToHashSet();
        var downloads = FileSurvey.NamesIn(EPairType.Persistent)
            .Where(name => listed.Contains(name) || IsPartOfVersion(name)).ToList();
        var installed = KeepIntact(EPairType.InPackage, survey, static _ => true);
        var downloaded = KeepIntact(EPairType.Persistent, survey, name => !installed.ContainPathInAll(name));
        KeepIntact(EPairType.TempPersistent, survey, name => required.ContainPath(name) && IsMissing(name));

        var toAdd = required.All.Where(file => IsMissing(file.RelatePath))
            .Select(static file => new FileInfoData(file.RelatePath, file.MD5, file.FileSize, EResType.Hot)).ToList();
        var toDelete = downloads.Where(name => !downloaded.ContainPathInAll(name))
            .Select(static name => new FileInfoData(name, "", 0, EResType.Hot));
        return new VersionChange { HasFiles = toAdd.Count > 0, ToAdd = toAdd, ToDelete = [.. toDelete] };

        bool IsMissing(string name) => !installed.ContainPathInAll(name) && !downloaded.ContainPathInAll(name);
    }

    bool IsPartOfVersion(string name) => required.ContainPath(name) || optional.ContainPath(name);

    /// <summary>Rebuilds a local list from this version's entries, because its own MD5 labels prove nothing.</summary>
    FileInfoDicPair KeepIntact(EPairType location, FileSurvey survey, Predicate<string> isNeeded)
    {
        var pair = LoadResPolicy.FindPairByType(location)!;
        var names = FileSurvey.NamesIn(location).ToList();
        pair.Clear();
        foreach (var name in names)
        {
            if (!isNeeded(name) || signed.Find(name) is not { } proof || survey.Find(location, name) != proof) continue;
            if (required.FindFileInfoData(name) is { } hot) pair.AddHot(hot);
            else if (optional.FindFileInfoData(name) is { } late) pair.AddOp(late);
        }
        return pair;
    }
}
