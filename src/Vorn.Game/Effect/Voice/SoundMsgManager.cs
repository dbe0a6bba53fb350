using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The folder of voice messages, with one WAV file per voice. Names come from other players, so a name that is not a plain file
/// name is logged and treated as a voice that doesn't exist.
/// </summary>
[ForScripts]
public sealed class SoundMsgManager
{
    /// <summary>In bytes, about 90 seconds. A client can't send more than half of it.</summary>
    const int MaxVoiceLength = 1 << 16;

    public static SoundMsgManager Instance => Shared.Of<SoundMsgManager>();

    static Files Files => App.Current.Files;

    /// <summary>Empties the folder.</summary>
    public void Init()
    {
        try
        {
            Files.Delete(PathManager.SoundDirPath);
            Files.CreateFolder(PathManager.SoundDirPath);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Start-up and the hot update must go on: the game works without voices.
            CustomDebug.LogError($"The voice folder can't be emptied: {e.Message}");
        }
    }

    public void Destroy()
    {
        Init();
        Shared.Forget<SoundMsgManager>();
    }

    public string GetSoundDirect() => PathManager.SoundDirPath;

    public bool IsFileExist(string? fileName) => CheckedPath(fileName) is { } path && Files.Exists(path);

    /// <summary>In whole seconds. Throws if the file is missing or has no header.</summary>
    public int GetFileDura(string? fileName) => CheckedPath(fileName) is { } path ? WavAmrnbTool.GetWAVDura(path) : 0;

    /// <summary>Returns the voice as speech frames; null without the codec. Throws if the file is missing or cut short.</summary>
    public ByteArray? GetFileData(string? fileName) =>
        CheckedPath(fileName) is { } path && WavAmrnbTool.GetEncodeWAVData(path) is { } frames ? new ByteArray(frames) : null;

    /// <summary>
    /// Writes the voice's file from speech frames, unless there are too many. Without a buffer, acts as
    /// <see cref="PcmToWavFile"/>.
    /// </summary>
    public void SaveFileData(string? fileName, ByteArray? data)
    {
        if (data == null) PcmToWavFile(fileName);
        else if (data.Data.Length > MaxVoiceLength) CustomDebug.LogError($"A voice of {data.Data.Length} bytes is refused.");
        else if (CheckedPath(fileName) is { } path && data.Data.Length > 0) WavAmrnbTool.DecodeAndWriteWavData(data.Data, path);
    }

    /// <summary>Prepends a WAV header to a raw recording, if there is one.</summary>
    public void PcmToWavFile(string? fileName)
    {
        if (CheckedPath(fileName) is { } path && Files.Read(path) is { } samples) WavAmrnbTool.ToWavBytes(samples, path);
    }

    /// <summary>Returns the voice's path; logs an error and returns null for a name that could lead elsewhere.</summary>
    internal static string? CheckedPath(string? fileName)
    {
        if (FileName.IsPlain(fileName)) return PathManager.SoundPath(fileName);
        CustomDebug.LogError($"The voice name '{fileName?.ReplaceLineEndings(" ")}' is refused: it is not a plain file name.");
        return null;
    }
}
