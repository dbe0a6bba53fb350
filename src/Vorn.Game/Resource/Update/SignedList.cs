using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// What the publisher vouches for in one version. The first line signs all that follows it: a line with a serial that only
/// grows, the version and its code line, then one with name, length and SHA-256 for each file.
/// </summary>
sealed class SignedList
{
    public const string FileName = "signed.txt";

    readonly Dictionary<string, FileProof> files = [];

    SignedList(byte[] file, string text)
    {
        File = file;
        var lines = text.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        var head = lines[0].Split(' ');
        (Serial, Version, CodeLine) = (ReadNumber(head[0]), head[1], head[2]);
        foreach (var line in lines.Skip(1))
        {
            var fields = line.Split(' ');
            files.Add(fields[0], new FileProof(ReadNumber(fields[1]), fields[2]));
        }
    }

    /// <summary>All of it, signature included.</summary>
    public byte[] File { get; }

    public long Serial { get; }

    public string Version { get; }

    public string CodeLine { get; }

    public int Count => files.Count;

    /// <param name="key">Of the publisher, as <see cref="Deployment.PublisherKey"/> has it.</param>
    /// <returns>None unless he signed the list just like this.</returns>
    public static SignedList? Read(byte[]? file, string key)
    {
        var cut = Array.IndexOf(file ?? [], (byte)'\n');
        if (file == null || cut < 0) return null;
        try
        {
            using var publisher = ECDsa.Create();
            publisher.ImportSubjectPublicKeyInfo(Convert.FromBase64String(key), out _);
            var signature = Convert.FromBase64String(Encoding.ASCII.GetString(file, 0, cut));
            var signed = file.AsSpan(cut + 1);
            var isGenuine = publisher.VerifyData(signed, signature, HashAlgorithmName.SHA256);
            return isGenuine ? new SignedList(file, Encoding.UTF8.GetString(signed)) : null;
        }
        catch (Exception e) when (e is FormatException or CryptographicException)
        {
            return null;
        }
    }

    public static byte[] Write(
        ECDsa key, long serial, string version, string codeLine, IEnumerable<KeyValuePair<string, FileProof>> files)
    {
        var text = new StringBuilder().Append(CultureInfo.InvariantCulture, $"{serial} {version} {codeLine}\n");
        foreach (var (name, proof) in files) text.Append(CultureInfo.InvariantCulture, $"{name} {proof.Length} {proof.Hash}\n");
        var signed = Encoding.UTF8.GetBytes(text.ToString());
        var signature = Convert.ToBase64String(key.SignData(signed, HashAlgorithmName.SHA256));
        return [.. Encoding.ASCII.GetBytes(signature), (byte)'\n', .. signed];
    }

    /// <summary>What the file of a name must be; none when the version has no such file.</summary>
    public FileProof? Find(string name) => files.GetValueOrDefault(name);

    static long ReadNumber(string text) => long.Parse(text, CultureInfo.InvariantCulture);
}
