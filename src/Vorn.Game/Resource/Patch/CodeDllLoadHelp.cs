using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

public enum CodeDllOperaType
{
    None,
    Update,
    Delete,
}

/// <summary>
/// Saves a newer build of the game assembly in the download folder and records its path for the host application, to be run
/// after a restart. No current host reads that path; code fixes go through <see cref="CodePatchLoadHelp"/>.
/// </summary>
public sealed class CodeDllLoadHelp
{
    const string assemblyCodeRelatePath = "lua/Assembly-Code.txt";

    CodeDllOperaType operaType;
    BaseDelegate? onCheckDirtyFinish;
    bool operaSuccess;

    public static CodeDllLoadHelp Instance => Shared.Of<CodeDllLoadHelp>();

    static Files Files => App.Current.Files;

    /// <summary>The assembly's stored name.</summary>
    static string assemblyCodeEncodeRelatePath =>
        Md5.ChangeFileNameToMd5(Path.ChangeExtension(assemblyCodeRelatePath, null), AES.NewVersionKey, ResExtType.Lua, true);

    /// <summary>Holds the assembly's path. The host reads it before any game code runs.</summary>
    static string PathFile => $"{Files.PersistentPath}/AssemblyCodePath.txt";

    public void Init()
    {
        operaType = CodeDllOperaType.None;
        SavePathFile();
    }

    public void SetDllOperaType(CodeDllOperaType oper) => operaType = oper;

    public void SavePathFile() => WriteCodeDllPath(PathManager.AssemblyCodeFilePath);

    /// <summary>Called for a file that an update changes. Ignores every file except the assembly.</summary>
    /// <param name="relatePath">The file's stored name.</param>
    /// <param name="isUpdate">False if the new version deletes the file.</param>
    public void CheckDllUpdate(string relatePath, bool isUpdate)
    {
        if (relatePath != assemblyCodeEncodeRelatePath) return;
        if (isUpdate) operaType = CodeDllOperaType.Update;
        else if (operaType != CodeDllOperaType.Update) operaType = CodeDllOperaType.Delete;
    }

    /// <summary>Carries out the pending operation.</summary>
    /// <param name="onGetResult">Called when done; for an update, from <see cref="LoadAssemblyCodeFinish"/>.</param>
    public void CheckDllDirty(BaseDelegate? onGetResult)
    {
        operaSuccess = false;
        onCheckDirtyFinish = onGetResult;
        if (operaType != CodeDllOperaType.None) CustomDebug.Log($"The game assembly: {operaType}");
        if (operaType == CodeDllOperaType.Update) return;
        if (operaType == CodeDllOperaType.Delete && DeleteFile(PathManager.AssemblyCodeFilePath)) RestartApplication();
        operaSuccess = true;
        InvokeCallback();
    }

    public bool CheckDllRes() => operaSuccess;

    /// <summary>Saves the assembly and restarts, if the publisher has signed it.</summary>
    public void LoadAssemblyCodeFinish(string resName, object? res)
    {
        if (res is not byte[] { Length: > 0 } code)
        {
            CustomDebug.LogError($"The game assembly '{resName}' is {(res == null ? "missing" : "empty")}.");
        }
        else if (!Publisher.Instance.IsSigned(assemblyCodeEncodeRelatePath, code))
        {
            CustomDebug.LogError($"The game assembly '{resName}' is discarded: it doesn't match the publisher's signed list.");
        }
        else
        {
            CustomDebug.Log($"The game assembly is saved as '{PathManager.AssemblyCodeFilePath}'.");
            Files.Write(PathManager.AssemblyCodeFilePath, code, durable: true);
            SavePathFile();
            operaSuccess = true;
            RestartApplication();
        }
        InvokeCallback();
    }

    public void RestartApplication() => MainUpdate.Instance.ReStartGame();

    public void WriteCodeDllPath(string path)
    {
        CustomDebug.Log($"Writing '{path}' to '{PathFile}'.");
        Files.Write(PathFile, Encoding.UTF8.GetBytes(path));
    }

    /// <returns>False if the file didn't exist.</returns>
    public bool DeleteFile(string path)
    {
        if (!Files.Exists(path)) return false;
        Files.Delete(path);
        return true;
    }

    /// <summary>Returns null if the file doesn't exist.</summary>
    public byte[]? ReadAllBytes(string path) => Files.Read(path);

    /// <summary>Two null arrays are equal.</summary>
    public bool IsBytesEquals(byte[]? b1, byte[]? b2) => b1 == null || b2 == null ? b1 == b2 : b1.AsSpan().SequenceEqual(b2);

    void InvokeCallback()
    {
        var callback = onCheckDirtyFinish;
        onCheckDirtyFinish = null;
        callback?.Invoke();
    }
}
