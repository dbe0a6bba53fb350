using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>What of the stored files is encrypted.</summary>
public enum EncodeCodeType
{
    LuaExcel,

    /// <summary>Texts are encrypted, and some bytes that nobody reads stand in front of each bundle.</summary>
    AllRes,
    None,
}

/// <summary>
/// Decrypts texts, tables and scripts: AES-128-CBC with one key for each version. It keeps the curious out and proves
/// nothing about who wrote a file.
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

    /// <summary>Of what was installed.</summary>
    public static string PackageVersionKey
    {
        get => State.PackageVersionKey;
        set => State.PackageVersionKey = value;
    }

    /// <summary>Of what is or was downloaded.</summary>
    public static string NewVersionKey
    {
        get => State.NewVersionKey;
        set => State.NewVersionKey = value;
    }

    public static int PasswordLen => 16;

    /// <summary>How many bytes of a bundle's file come before the bundle.</summary>
    internal static int BundleStart => NeedAES && EncodeCode == EncodeCodeType.AllRes ? PasswordLen : 0;

    static Switches State => Shared.Of<Switches>();

    /// <param name="relatePath">Names the file in the log.</param>
    /// <returns>None when the file is damaged or was encrypted with another key.</returns>
    public static byte[]? AESDecrypt(string relatePath, byte[]? encryptedData, string versionKey)
    {
        if (!NeedAES) return encryptedData;
        if (encryptedData is not { Length: > 0 }) return [];
        try
        {
            using var aes = Unlock(versionKey);
            return aes.DecryptCbc(encryptedData, aes.IV);
        }
        // Also what a wrong setting causes.
        catch (Exception e) when (e is CryptographicException or FormatException or ArgumentException)
        {
            App.Current.Log.Error($"'{relatePath}' can't be decrypted: {e.Message}");
            return null;
        }
    }

    /// <summary>The way back, for those who publish files.</summary>
    internal static byte[] Encrypt(byte[] data, string versionKey)
    {
        if (data.Length == 0) return [];
        using var aes = Unlock(versionKey);
        return aes.EncryptCbc(data, aes.IV);
    }

    static Aes Unlock(string versionKey)
    {
        var settings = Deployment.Current;
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(Md5.IsVersionKey(versionKey) ? settings.FileKeyStart + versionKey : settings.FileKey);
        aes.IV = Convert.FromHexString(settings.FileVector);
        return aes;
    }

    sealed class Switches
    {
        public bool NeedAES = true;
        public EncodeCodeType EncodeCode = EncodeCodeType.None;
        public string PackageVersionKey = "", NewVersionKey = "";
    }
}
