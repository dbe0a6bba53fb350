using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Which stored files are encrypted.</summary>
public enum EncodeCodeType
{
    LuaExcel,

    /// <summary>Text files are encrypted, and each bundle is prefixed with padding bytes.</summary>
    AllRes,
    None,
}

/// <summary>
/// Decrypts texts, tables and scripts with AES-128-CBC, using one key per version. This only deters casual inspection; it
/// does not authenticate files.
/// </summary>
public static class AES
{
    public static bool NeedAES
    {
        get => State.NeedAES;
        set => State.NeedAES = value;
    }

    public static EncodeCodeType EncodeCode
    {
        get => State.EncodeCode;
        set => State.EncodeCode = value;
    }

    /// <summary>The version key of the installed files.</summary>
    public static string PackageVersionKey
    {
        get => State.PackageVersionKey;
        set => State.PackageVersionKey = value;
    }

    /// <summary>The version key of downloaded files.</summary>
    public static string NewVersionKey
    {
        get => State.NewVersionKey;
        set => State.NewVersionKey = value;
    }

    public static int PasswordLen => 16;

    /// <summary>The byte offset of the bundle data within its file.</summary>
    internal static int BundleStart => NeedAES && EncodeCode == EncodeCodeType.AllRes ? PasswordLen : 0;

    static CipherState State => Shared.Of<CipherState>();

    /// <param name="relatePath">Used only for logging.</param>
    /// <returns>Null if the file is corrupt or was encrypted with a different key.</returns>
    public static byte[]? AESDecrypt(string relatePath, byte[]? encryptedData, string versionKey)
    {
        if (!NeedAES) return encryptedData;
        if (encryptedData is not { Length: > 0 }) return [];
        try
        {
            using var aes = CreateCipher(versionKey);
            return aes.DecryptCbc(encryptedData, aes.IV);
        }
        // An invalid key or IV in the deployment settings also ends up here.
        catch (Exception e) when (e is CryptographicException or FormatException or ArgumentException)
        {
            App.Current.Log.Error($"'{relatePath}' can't be decrypted: {e.Message}");
            return null;
        }
    }

    /// <summary>Used when publishing files.</summary>
    internal static byte[] Encrypt(byte[] data, string versionKey)
    {
        if (data.Length == 0) return [];
        using var aes = CreateCipher(versionKey);
        return aes.EncryptCbc(data, aes.IV);
    }

    static Aes CreateCipher(string versionKey)
    {
        var settings = Deployment.Current;
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(Md5.IsVersionKey(versionKey) ? settings.FileKeyStart + versionKey : settings.FileKey);
        aes.IV = Convert.FromHexString(settings.FileVector);
        return aes;
    }

    sealed class CipherState
    {
        public bool NeedAES = true;
        public EncodeCodeType EncodeCode = EncodeCodeType.None;
        public string PackageVersionKey = "", NewVersionKey = "";
    }
}
