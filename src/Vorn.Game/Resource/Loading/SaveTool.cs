using Vorn.Engine;

namespace Vorn.Core;

public static class SaveTool
{
    /// <summary>Saves a file in the download folder. Disk errors and invalid names are logged, not thrown.</summary>
    /// <param name="inputUrl">The path relative to the download folder.</param>
    public static void WriteFileToLocal(byte[] bytes, string inputUrl)
    {
        try
        {
            App.Current.Files.Write(PathManager.BaseInfoPath + inputUrl, bytes);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"'{inputUrl}' can't be saved: {e.Message}");
        }
    }
}
