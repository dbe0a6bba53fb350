using Vorn.Engine;

namespace Vorn.Core;

// Operations on the download folders.
public sealed partial class ResFileManager
{
    static Files Files => App.Current.Files;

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
