using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The publisher's signed manifest of one version. The first line is the signature of the rest. The second holds an
/// ever-increasing serial number, the version and its code line. Each further line holds a file's name, length and SHA-256.
/// </summary>
sealed class SignedList
{
    public const string FileName = "signed.txt";

    readonly Dictionary<string, FileChecksum> files = [];

    SignedList(byte[] file, string text)
    {
        File = file;
        var lines = text.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        var head = lines[0].Split(' ');
        Serial = ReadNumber(head[0]);
        Version = head[1];
        CodeLine = head[2];
        foreach (var line in lines.Skip(1))
        {
            var fields = line.Split(' ');
            files.Add(fields[0], new FileChecksum(ReadNumber(fields[1]), fields[2]));
        }
    }

    /// <summary>The raw file, including the signature.</summary>
    public byte[] File { get; }

    public long Serial { get; }

    public string Version { get; }

    public string CodeLine { get; }

    public int Count => files.Count;

    /// <param name="key">The public key, in the format of <see cref="Deployment.PublisherKey"/>.</param>
    /// <returns>Null if the file is missing or its signature is invalid.</returns>
    public static SignedList? Read(byte[]? file, string key)
    {
        var signatureEnd = Array.IndexOf(file ?? [], (byte)'\n');
        if (file == null || signatureEnd < 0) return null;
        try
        {
            using var publisher = ECDsa.Create();
            publisher.ImportSubjectPublicKeyInfo(Convert.FromBase64String(key), out _);
            var signature = Convert.FromBase64String(Encoding.ASCII.GetString(file, 0, signatureEnd));
            var signed = file.AsSpan(signatureEnd + 1);
            var isValid = publisher.VerifyData(signed, signature, HashAlgorithmName.SHA256);
            return isValid ? new SignedList(file, Encoding.UTF8.GetString(signed)) : null;
        }
        catch (Exception e) when (e is FormatException or CryptographicException)
        {
            return null;
        }
    }

    public static byte[] Write(
        ECDsa key, long serial, string version, string codeLine, IEnumerable<KeyValuePair<string, FileChecksum>> files)
    {
        var text = new StringBuilder().Append(CultureInfo.InvariantCulture, $"{serial} {version} {codeLine}\n");
        foreach (var (name, proof) in files) text.Append(CultureInfo.InvariantCulture, $"{name} {proof.Length} {proof.Hash}\n");
        var signed = Encoding.UTF8.GetBytes(text.ToString());
        var signature = Convert.ToBase64String(key.SignData(signed, HashAlgorithmName.SHA256));
        return [.. Encoding.ASCII.GetBytes(signature), (byte)'\n', .. signed];
    }

    /// <summary>Returns a file's expected length and hash, or null if the version has no such file.</summary>
    public FileChecksum? Find(string name) => files.GetValueOrDefault(name);

    static long ReadNumber(string text) => long.Parse(text, CultureInfo.InvariantCulture);
}
