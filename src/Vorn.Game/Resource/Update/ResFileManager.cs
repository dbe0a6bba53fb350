using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Loads a version's file lists from the package and the content server, and manages the download folders.</summary>
public sealed class ResFileManager
{
    public const string infoName = "info.txt";
    public const string opinfoName = "opinfo.txt";

    readonly ServerList optionalList = new(opinfoName, EResType.Op), requiredList = new(infoName, EResType.Hot);
    BaseDelegate<string, string>? loadInfoCallback;

    public static ResFileManager Instance => Shared.Of<ResFileManager>();

    static Files Files => App.Current.Files;

    /// <summary>Reads the package's lists.</summary>
    /// <param name="callback">Receives the version and the code line; both are empty if the package has no list.</param>
    public void StartLoadLocalInfo(BaseDelegate<string, string> callback)
    {
        loadInfoCallback = callback;
        Read(opinfoName, _ => Read(infoName, Complete));

        void Read(string name, BaseDelegate<string> next) =>
            LoadController.Instance.LoadTextContentFileAsset(PathManager.GetDataDownPath(name), (_, file) =>
            {
                var text = FileListText.Decode(file as byte[]);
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
    public void LoadCdnOpInfo(string hotVersion, BaseDelegate<FileInfoDic?> callback) =>
        optionalList.Load(PathManager.OpInfoUrl ?? "", hotVersion, isStaged: true,
            text => callback(text == null ? null : FileListText.Read(text).Optional));

    /// <param name="callback">Receives the current version's required files, or null if the list can't be loaded.</param>
    public void LoadCdnInfo(BaseDelegate<FileInfoDic?> callback) => LoadCdnInfo(Config.version, isStaged: false, callback);

    /// <param name="isStaged">True for a version that isn't active yet.</param>
    internal void LoadCdnInfo(string version, bool isStaged, BaseDelegate<FileInfoDic?> callback)
    {
        var url = PathManager.OpInfoUrl?.Replace("opinfo", "info").Replace("optional", "hot") ?? "";
        requiredList.Load(url, version, isStaged, text =>
        {
            if (text != null) LoadResPolicy.hotinfofromsevContent = text;
            callback(text == null ? null : FileListText.Read(text).Hot);
        });
    }

    /// <param name="version">Null if the list has no lines after its header.</param>
    public static void ReadFileData(string orgString, out FileInfoDic hotList, out FileInfoDic opList, out string? version)
    {
        var list = FileListText.Read(orgString);
        hotList = list.Hot;
        opList = list.Optional;
        version = list.Version;
    }

    public static string? GetVersionFromString(string text) => text.Split('\n') is { Length: > 1 } lines ? lines[0] : null;

    public static string? GetSecondLineFromString(string text) => InfoContainer.GetSecondLineFromString(text.Split('\n'));

#pragma warning disable IDE0060 // Callers pass the size they expect, but the image file determines the actual size.
    /// <summary>Loads a loose image from the download folder if it is there, and otherwise from the package.</summary>
    /// <param name="callback">Receives the name and the sprite, which is null if the image doesn't exist.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Sprite?> callback) =>
        LooseImages.LoadSprite(name, sprite => callback(name, sprite));

    /// <param name="callback">Receives the name and the texture, which is null if the image doesn't exist.</param>
    /// <param name="loadLocal">Also searches the download folder.</param>
    public void LoadResTexture(string name, int width, int height, BaseDelegate<string, Texture2D?> callback, bool loadLocal) =>
        LooseImages.LoadTexture(name, loadLocal, texture => callback(name, texture));
#pragma warning restore IDE0060

    /// <summary>Deletes a folder and its contents. Disk errors are logged, not thrown.</summary>
    public static void DeleteFiles(string path)
    {
        try
        {
            Files.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"*******DeleteFiles error:{e.Message}");
        }
    }

    /// <summary>Adds all files in a folder to the list, recursively.</summary>
    public static void GetFiles(string path, List<string> list) => list.AddRange(Files.List(path));

    /// <summary>Copies files from the staging folder to the download folder.</summary>
    public static void CopyFiles(IEnumerable<string> filePaths)
    {
        foreach (var path in filePaths) Files.Write(ToDownloadPath(path), Files.Read(path), durable: true);
    }

    public static void CreateDirectoryIfNotExist(string path) => Files.CreateFolder(path);

    internal static string ToDownloadPath(string path) => path.Replace(PathManager.TempInfoPath, PathManager.BaseInfoPath);
}
