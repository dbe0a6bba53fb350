using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Loads a version's file lists from the package and from the content server. Server lists are cached for the next launch.
/// Only one request per kind of list may be pending.
/// </summary>
public sealed partial class ResFileManager
{
    public const string infoName = "info.txt";
    public const string opinfoName = "opinfo.txt";

    /// <summary>The maximum number of download attempts per list.</summary>
    const int Attempts = 5;

    BaseDelegate<string, string>? loadInfoCallback;
    BaseDelegate<FileInfoDic?>? loadCdnOpInfoCallback, loadCdnInfoCallback;

    public static ResFileManager Instance => Shared.Of<ResFileManager>();

    /// <summary>Reads the package's lists.</summary>
    /// <param name="callback">Receives the version and the code line; both are empty if the package has no list.</param>
    public void StartLoadLocalInfo(BaseDelegate<string, string> callback)
    {
        loadInfoCallback = callback;
        Read(opinfoName, _ => Read(infoName, Complete));

        void Read(string name, BaseDelegate<string> next) =>
            LoadController.Instance.LoadTextContentFileAsset(PathManager.GetDataDownPath(name), (_, file) =>
            {
                var text = Decode(file);
                if (text.Length > 0) LoadResPolicy.ReadPairFileData(EPairType.InPackage, text);
                next(text);
            });

        void Complete(string text)
        {
            var pending = loadInfoCallback;
            loadInfoCallback = null;
            pending?.Invoke(GetVersionFromString(text) ?? "", GetSecondLineFromString(text) ?? "");
        }
    }

    /// <param name="callback">Receives the version's optional files, or null if the list can't be loaded.</param>
    public void LoadCdnOpInfo(string hotVersion, BaseDelegate<FileInfoDic?> callback)
    {
        loadCdnOpInfoCallback = callback;
        if (FindCached(opinfoName, hotVersion) is { } cached) AnalyseOpInfoData(cached);
        else Fetch(new FileInfoData(PathManager.OpInfoUrl ?? "", "", 0, EResType.Op) { SavePath = opinfoName }, isStaged: true);
    }

    /// <param name="callback">Receives the current version's required files, or null if the list can't be loaded.</param>
    public void LoadCdnInfo(BaseDelegate<FileInfoDic?> callback) => LoadCdnInfo(Config.version, isStaged: false, callback);

    /// <param name="isStaged">True for a version that isn't active yet.</param>
    internal void LoadCdnInfo(string version, bool isStaged, BaseDelegate<FileInfoDic?> callback)
    {
        loadCdnInfoCallback = callback;
        var url = PathManager.OpInfoUrl?.Replace("opinfo", "info").Replace("optional", "hot") ?? "";
        if (FindCached(infoName, version) is { } cached) AnalyseInfoData(cached);
        else Fetch(new FileInfoData(url, "", 0, EResType.Hot) { SavePath = infoName }, isStaged);
    }

    /// <param name="version">Null if the list has no lines after its header.</param>
    public static void ReadFileData(string orgString, out FileInfoDic hotList, out FileInfoDic opList, out string? version)
    {
        var list = FileListText.Read(orgString);
        (hotList, opList, version) = (list.Hot, list.Optional, list.Version);
    }

    public static string? GetVersionFromString(string text) => text.Split('\n') is { Length: > 1 } lines ? lines[0] : null;

    public static string? GetSecondLineFromString(string text) => InfoContainer.GetSecondLineFromString(text.Split('\n'));

    static string? FindCached(string name, string version)
    {
        var proof = Publisher.Instance.ProofOf(name);
        // A list downloaded by an unfinished update is still in the staging folder.
        foreach (var folder in (string[])[PathManager.TempInfoPath, PathManager.BaseInfoPath])
        {
            if (Files.Read(folder + name) is not { } file) continue;
            var text = Decode(file);
            if (proof != null ? proof == FileChecksum.Of(file) : FileListText.Read(text).Version == version) return text;
        }
        return null;
    }

    static string Decode(object? file) => file is byte[] bytes ? Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF') : "";

    /// <summary>The list of a version that isn't active yet is staged, so that it is never paired with old files.</summary>
    void Fetch(FileInfoData list, bool isStaged) => MainUpdate.Instance.Start(Load(list, isStaged));

    IEnumerator<Wait?> Load(FileInfoData list, bool isStaged)
    {
        var isOptional = list.ResType == EResType.Op;
        var path = (isStaged ? PathManager.TempInfoPath : PathManager.BaseInfoPath) + list.SavePath;
        while (list.FailtureTime < Attempts)
        {
            using var request = App.Current.Web.GetFile(list.RelatePath, path, proof: Publisher.Instance.ProofOf(list.SavePath));
            yield return request;
            var text = request.Error.Length == 0 ? Files.ReadText(path) : null;
            if (!string.IsNullOrEmpty(text))
            {
                if (isOptional) AnalyseOpInfoData(text);
                else AnalyseInfoData(text);
                yield break;
            }
            CustomDebug.LogWarning($"Error:{request.Error}({list.RelatePath})");
            list.SetFinishState(false);
        }
        CustomDebug.LogError($"#hotRes cdn的{(isOptional ? "opinfo" : "info")}文件下载失败:{list.RelatePath}"
            + $",fileInfoData.FailtureTime :{list.FailtureTime}");
        if (isOptional) Complete(ref loadCdnOpInfoCallback, null);
        else Complete(ref loadCdnInfoCallback, null);
    }

    void AnalyseOpInfoData(string text) => Complete(ref loadCdnOpInfoCallback, FileListText.Read(text).Optional);

    void AnalyseInfoData(string text)
    {
        LoadResPolicy.hotinfofromsevContent = text;
        Complete(ref loadCdnInfoCallback, FileListText.Read(text).Hot);
    }

    static void Complete(ref BaseDelegate<FileInfoDic?>? callback, FileInfoDic? list)
    {
        var pending = callback;
        callback = null;
        pending?.Invoke(list);
    }
}
