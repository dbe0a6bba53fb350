using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One of the content server's two file lists. A downloaded list is cached on disk for the next launch.</summary>
/// <param name="name">The list's file name.</param>
sealed class ServerList(string name, EResType type)
{
    const int MaxAttempts = 5;

    Action<string?>? pending;

    static Files Files => App.Current.Files;

    /// <param name="isStaged">True for a version that isn't active yet, whose list must never be paired with old files.</param>
    /// <param name="loaded">Receives the text, or null on failure. Replaces the callback of a request that is pending.</param>
    public void Load(string url, string version, bool isStaged, Action<string?> loaded)
    {
        pending = loaded;
        var folder = isStaged ? PathManager.TempInfoPath : PathManager.BaseInfoPath;
        if (FindCached(version) is { } cached) Complete(cached);
        else MainUpdate.Instance.Start(Download(new FileInfoData(url, "", 0, type) { SavePath = name }, folder));
    }

    string? FindCached(string version)
    {
        var proof = Publisher.Instance.ProofOf(name);
        // A list downloaded by an unfinished update is still in the staging folder.
        foreach (var folder in (string[])[PathManager.TempInfoPath, PathManager.BaseInfoPath])
        {
            if (Files.Read(folder + name) is not { } file) continue;
            var text = FileListText.Decode(file);
            if (proof != null ? proof == FileChecksum.Of(file) : FileListText.Read(text).Version == version) return text;
        }
        return null;
    }

    IEnumerator<Wait?> Download(FileInfoData list, string folder)
    {
        var path = folder + list.SavePath;
        while (list.FailtureTime < MaxAttempts)
        {
            using var request = App.Current.Web.GetFile(list.RelatePath, path, checksum: Publisher.Instance.ProofOf(name));
            yield return request;
            if (request.Error.Length == 0 && Files.ReadText(path) is { Length: > 0 } text)
            {
                Complete(text);
                yield break;
            }
            CustomDebug.LogWarning($"Error:{request.Error}({list.RelatePath})");
            list.SetFinishState(false);
            var mustPause = request.LostConnection && list.FailtureTime < MaxAttempts;
            if (mustPause) yield return Wait.Seconds(LoadHelper.PauseAfterLostConnection);
        }
        CustomDebug.LogError($"#hotRes cdn的{Path.GetFileNameWithoutExtension(name)}文件下载失败:{list.RelatePath}"
            + $",fileInfoData.FailtureTime :{list.FailtureTime}");
        Complete(null);
    }

    void Complete(string? text)
    {
        var callback = pending;
        pending = null;
        callback?.Invoke(text);
    }
}
