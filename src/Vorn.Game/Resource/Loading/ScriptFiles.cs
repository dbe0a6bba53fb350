using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Reads Lua sources. The Lua runtime can't wait, so they are read synchronously and never from a server.</summary>
static class ScriptFiles
{
    /// <param name="url">The script's path without extension, such as "lua/main".</param>
    /// <returns>The source, or null if the script doesn't exist.</returns>
    public static byte[]? Read(string url)
    {
        var key = AES.NewVersionKey;
        var name = Md5.ChangeFileNameToMd5(url, key, ResExtType.Lua, withExtName: true);
        var order = LoadResPolicy.GetCurrentPolicyOrders();
        foreach (var source in order)
        {
            if (source == EFileSources.Web || !LoadResPolicy.IsResExist(source, name)) continue;
            var isLast = source == order[^1];
            byte[]? file;
            if (source == EFileSources.DataPath)
            {
                // Installed scripts are built-in files, which are looked up without an extension.
                key = AES.PackageVersionKey;
                name = Md5.ChangeFileNameToMd5(url, key, ResExtType.Lua, withExtName: false);
                file = App.Current.Files.ReadBuiltIn(name);
                if (file == null && isLast) CustomDebug.Log($"{url}resources下读取不到");
            }
            else
            {
                file = App.Current.Files.Read(PathManager.PersistentDataPath + name);
                if (file != null && !Publisher.Instance.IsSigned(name, file))
                {
                    CustomDebug.LogError($"Script '{url}' is skipped: it doesn't match the publisher's signed list.");
                    file = null;
                }
            }
            if (file != null) return AES.AESDecrypt(url, file, key);
            if (isLast) CustomDebug.LogError($"lua 文件：{url}读取不到");
        }
        return null;
    }
}
