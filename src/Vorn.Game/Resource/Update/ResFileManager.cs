using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The lists that say which files a version has: those of the package, and those of the content server, which are kept for
/// the next start. Of each kind one is fetched at a time.
/// </summary>
public sealed partial class ResFileManager
{
    public const string infoName = "info.txt";
    public const string opinfoName = "opinfo.txt";

    /// <summary>How often a list is asked for.</summary>
    const int Attempts = 5;

    BaseDelegate<string, string>? loadInfoCallback;
    BaseDelegate<FileInfoDic?>? loadCdnOpInfoCallback, loadCdnInfoCallback;

    public static ResFileManager Instance => Shared.Of<ResFileManager>();

    /// <summary>Reads the package's lists.</summary>
    /// <param name="callback">Gets the version and the code line; both are empty when the package has no list.</param>
    public void StartLoadLocalInfo(BaseDelegate<string, string> callback)
    {
        loadInfoCallback = callback;
        Read(opinfoName, _ => Read(infoName, Answer));

        void Read(string name, BaseDelegate<string> next) =>
            LoadController.Instance.LoadTextContentFileAsset(PathManager.GetDataDownPath(name), (_, file) =>
            {
                var text = Decode(file);
                if (text.Length > 0) LoadResPolicy.ReadPairFileData(EPairType.InPackage, text);
                next(text);
            });

        void Answer(string text)
        {
            var waiting = loadInfoCallback;
            loadInfoCallback = null;
            waiting?.Invoke(GetVersionFromString(text) ?? "", GetSecondLineFromString(text) ?? "");
        }
    }

    /// <param name="callback">Gets the optional files of the version; none when the list can't be had.</param>
    public void LoadCdnOpInfo(string hotVersion, BaseDelegate<FileInfoDic?> callback)
    {
        loadCdnOpInfoCallback = callback;
        // One that was fetched for an unfinished update waits with its files.
        var kept = FindKept(PathManager.TempInfoPath + opinfoName, hotVersion) ?? FindKept(PathManager.CndOpInfo(), hotVersion);
        if (kept != null) AnalyseOpInfoData(kept);
        else Fetch(new FileInfoData(PathManager.OpInfoUrl ?? "", "", 0, EResType.Op) { SavePath = opinfoName });
    }

    /// <param name="callback">Gets the required files of the version in force; none when the list can't be had.</param>
    public void LoadCdnInfo(BaseDelegate<FileInfoDic?> callback)
    {
        loadCdnInfoCallback = callback;
        var address = PathManager.OpInfoUrl?.Replace("opinfo", "info").Replace("optional", "hot") ?? "";
        if (FindKept(PathManager.CndHotInfo(), Config.version) is { } kept) AnalyseInfoData(kept);
        else Fetch(new FileInfoData(address, "", 0, EResType.Hot) { SavePath = infoName });
    }

    /// <param name="version">The version, if the list has files.</param>
    public static void ReadFileData(string orgString, out FileInfoDic hotList, out FileInfoDic opList, out string? version)
    {
        var list = FileListText.Read(orgString);
        (hotList, opList, version) = (list.Hot, list.Optional, list.Version);
    }

    public static string? GetVersionFromString(string text) => text.Split('\n') is { Length: > 1 } lines ? lines[0] : null;

    public static string? GetSecondLineFromString(string text) => InfoContainer.GetSecondLineFromString(text.Split('\n'));

    static string? FindKept(string path, string version) =>
        Files.ReadText(path) is { } text && FileListText.Read(text).Version == version ? text : null;

    static string Decode(object? file) => file is byte[] bytes ? Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF') : "";

    /// <summary>Lists of a version that isn't in force yet are kept apart, or old files would stand beside a new list.</summary>
    void Fetch(FileInfoData list) => MainUpdate.Instance.Start(Load(list));

    IEnumerator<Wait?> Load(FileInfoData list)
    {
        var isOptional = list.ResType == EResType.Op;
        var path = (isOptional ? PathManager.TempInfoPath : PathManager.BaseInfoPath) + list.SavePath;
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
        if (isOptional) Answer(ref loadCdnOpInfoCallback, null);
        else Answer(ref loadCdnInfoCallback, null);
    }

    void AnalyseOpInfoData(string text) => Answer(ref loadCdnOpInfoCallback, FileListText.Read(text).Optional);

    void AnalyseInfoData(string text)
    {
        LoadResPolicy.hotinfofromsevContent = text;
        Answer(ref loadCdnInfoCallback, FileListText.Read(text).Hot);
    }

    static void Answer(ref BaseDelegate<FileInfoDic?>? callback, FileInfoDic? list)
    {
        var waiting = callback;
        callback = null;
        waiting?.Invoke(list);
    }
}
