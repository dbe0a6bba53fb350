using Vorn.Engine;

namespace Vorn.Core;

public static class SaveTool
{
    /// <summary>Keeps a file below the folder of downloads. What the disk or the name doesn't allow is logged.</summary>
    /// <param name="inputurl">Its name there.</param>
    public static void WriteFileToLocal(byte[] bytes, string inputurl)
    {
        try
        {
            App.Current.Files.Write(PathManager.BaseInfoPath + inputurl, bytes);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CustomDebug.LogError($"'{inputurl}' can't be kept: {e.Message}");
        }
    }
}
