using Vorn.Engine;

namespace Vorn.Core;

// Folders of downloads.
public sealed partial class ResFileManager
{
    static Files Files => App.Current.Files;

    /// <summary>Deletes a folder with all that is in it. What the disk refuses is logged.</summary>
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

    /// <summary>Adds all files of a folder and of those below it.</summary>
    public static void GetFiles(string path, List<string> list) => list.AddRange(Files.List(path));

    /// <summary>Copies files of an unfinished update to their places among those in use.</summary>
    public static void CopyFiles(IEnumerable<string> filePaths)
    {
        foreach (var path in filePaths) Files.Write(PlaceInUse(path), Files.Read(path), lasting: true);
    }

    public static void CreateDirectoryIfNotExist(string path) => Files.CreateFolder(path);

    internal static string PlaceInUse(string path) => path.Replace(PathManager.TempInfoPath, PathManager.BaseInfoPath);
}
