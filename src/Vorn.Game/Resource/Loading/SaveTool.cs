using Vorn.Engine;

namespace Vorn.Core;

public static class SaveTool
{
    /// <summary>Saves a file in the download folder. Disk errors and invalid names are logged, not thrown.</summary>
    /// <param name="inputurl">The path relative to the download folder.</param>
    public static void WriteFileToLocal(byte[] bytes, string inputurl)
    {
        try
        {
            App.Current.Files.Write(PathManager.BaseInfoPath + inputurl, bytes);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"'{inputurl}' can't be saved: {e.Message}");
        }
    }
}
