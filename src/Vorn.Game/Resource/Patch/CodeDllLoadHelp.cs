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
/// Keeps a newer build of the whole program's code beside the downloads, and tells the host where it lies. The program must
/// start again to run it. No host of today looks there; <see cref="CodePatchLoadHelp"/> is how code is mended.
/// </summary>
public sealed class CodeDllLoadHelp
{
    const string assemlyCodeRelatePath = "lua/Assembly-Code.txt"; // sic

    CodeDllOperaType operaType;
    BaseDelegate? onCheckDirtyFinish;
    bool operaSuccess;

    public static CodeDllLoadHelp Instance => Shared.Of<CodeDllLoadHelp>();

    static Files Files => App.Current.Files;

    /// <summary>Its stored name.</summary>
    static string assemlyCodeEncodeRelatePath => // sic
        Md5.ChangeFileNameToMd5(Path.ChangeExtension(assemlyCodeRelatePath, null), AES.NewVersionKey, ResExtType.Lua, true);

    /// <summary>The host reads it before the game's code runs.</summary>
    static string PathFile => $"{Files.PersistentPath}/AssemblyCodePath.txt";

    public void Init()
    {
        operaType = CodeDllOperaType.None;
        SavePathFile();
    }

    public void SetDllOperaType(CodeDllOperaType oper) => operaType = oper;

    public void SavePathFile() => WriteCodeDllPath(PathManager.AssemblyCodeFilePath);

    /// <summary>Takes note of a file that an update changes. Only the one with the code is of interest.</summary>
    /// <param name="relatePath">Its stored name.</param>
    /// <param name="isUpdate">False when the version has it no longer.</param>
    public void CheckDllUpdate(string relatePath, bool isUpdate)
    {
        if (relatePath != assemlyCodeEncodeRelatePath) return;
        if (isUpdate) operaType = CodeDllOperaType.Update;
        else if (operaType != CodeDllOperaType.Update) operaType = CodeDllOperaType.Delete;
    }

    /// <summary>Does what is due.</summary>
    /// <param name="onGetResult">Called when it's done; for new code, by <see cref="LoadAssemblyCodeFinish"/>.</param>
    public void CheckDllDirty(BaseDelegate? onGetResult)
    {
        operaSuccess = false;
        onCheckDirtyFinish = onGetResult;
        if (operaType != CodeDllOperaType.None) CustomDebug.Log($"The program's code: {operaType}");
        if (operaType == CodeDllOperaType.Update) return;
        if (operaType == CodeDllOperaType.Delete && DeleteFile(PathManager.AssemblyCodeFilePath)) RestartApplication();
        operaSuccess = true;
        Answer();
    }

    public bool CheckDllRes() => operaSuccess;

    /// <summary>Keeps the code, if the publisher has signed it.</summary>
    public void LoadAssemblyCodeFinish(string resName, object? res)
    {
        if (res is not byte[] { Length: > 0 } code)
        {
            CustomDebug.LogError($"The program's code '{resName}' {(res is byte[] ? "is empty" : "isn't there")}.");
        }
        else if (!Publisher.Instance.Vouches(assemlyCodeEncodeRelatePath, code))
        {
            CustomDebug.LogError($"The program's code '{resName}' isn't what the publisher signed and isn't kept.");
        }
        else
        {
            CustomDebug.Log($"The program's code is kept as '{PathManager.AssemblyCodeFilePath}'.");
            Files.Write(PathManager.AssemblyCodeFilePath, code, lasting: true);
            SavePathFile();
            operaSuccess = true;
            RestartApplication();
        }
        Answer();
    }

    public void RestartApplication() => MainUpdate.Instance.ReStartGame();

    public void WriteCodeDllPath(string path)
    {
        CustomDebug.Log($"'{PathFile}' says '{path}'.");
        Files.Write(PathFile, Encoding.UTF8.GetBytes(path));
    }

    /// <returns>False when there was none.</returns>
    public bool DeleteFile(string path)
    {
        if (!Files.Exists(path)) return false;
        Files.Delete(path);
        return true;
    }

    /// <summary>None when there is no such file.</summary>
    public byte[]? ReadAllBytes(string path) => Files.Read(path);

    /// <summary>True also when both are missing.</summary>
    public bool IsBytesEquals(byte[]? b1, byte[]? b2) => b1 == null || b2 == null ? b1 == b2 : b1.AsSpan().SequenceEqual(b2);

    void Answer()
    {
        var waiting = onCheckDirtyFinish;
        onCheckDirtyFinish = null;
        waiting?.Invoke();
    }
}
