namespace Vorn.Core;

/// <summary>Loads the code patch, if the current version has one.</summary>
public sealed class CodePatchLoadHelp
{
    /// <summary>Harmony is slow to initialize, so <see cref="CodePatch"/> isn't touched until there is a patch.</summary>
    bool isPatched;

    public static CodePatchLoadHelp Instance => Shared.Of<CodePatchLoadHelp>();

    /// <summary>Asynchronous: start-up doesn't wait, and the patch affects only calls made after it has loaded.</summary>
    public void TryLoadCodePatch()
    {
        var path = PathManager.GetPatchPath();
        LoadController.Instance.LoadTextFileAsset(path, LoadAssemblyCodeFinish, ResExtType.Excel, bDecrypt: true);
    }

    public void LoadAssemblyCodeFinish(string resName, object? res)
    {
        if (isPatched) Shared.Of<CodePatch>().Remove();
        isPatched = false;
        if (res is not byte[] { Length: > 0 } patch)
        {
            CustomDebug.Log($"There is no patch '{resName}'.");
        }
        else if (!IsSigned(resName, patch))
        {
            CustomDebug.LogError($"Patch '{resName}' is skipped: it doesn't match the publisher's signed list.");
        }
        else
        {
            CustomDebug.Log($"Patch '{resName}' has {patch.Length} bytes.");
            isPatched = true;
            Shared.Of<CodePatch>().Load(new MemoryStream(patch));
        }
    }

    static bool IsSigned(string path, byte[] patch) => new[] { AES.NewVersionKey, AES.PackageVersionKey }.Any(key =>
        Publisher.Instance.IsSigned(Md5.ChangeFileNameToMd5(path, key, ResExtType.Excel, withExtName: true), patch));
}
