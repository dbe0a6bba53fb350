using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Bench;

/// <summary>An installed package whose tables all have as many rows, encrypted like real ones. Only languages are few.</summary>
sealed class LargeTables : IFileSource
{
    const string Folder = "assets/res/exlfile/", Ending = ".bytes";

    static readonly string[] languages = ["multilanguageecont", "systemlancodeecont", "difflanguageresecont"];

    readonly Deployment deployment = new();
    readonly ConcurrentDictionary<string, byte[]> files = [];

    /// <summary>In each table; those that are made already stay as they are.</summary>
    public int Rows { get; set; }

    public string Path => "/package";

    public long Length => files.Values.Sum(static file => (long)file.Length);

    public int Count => files.Count;

    public bool Exists(string name) => name.StartsWith(Folder, StringComparison.Ordinal);

    public Stream? Open(string name) => Exists(name) ? new MemoryStream(files.GetOrAdd(name, Make)) : null;

    public IReadOnlyList<string> List(string folder) => [];

    public string? DiskPath(string name) => null;

    /// <summary>Makes all tables that have been asked for once more.</summary>
    public void MakeAgain()
    {
        foreach (var file in files.Keys) files[file] = Make(file);
    }

    byte[] Make(string file)
    {
        var name = file[Folder.Length..^Ending.Length];
        var type = MessageTypes.All.Single(type => type.Name.Equals($"{name}_Assemble", StringComparison.OrdinalIgnoreCase));
        var table = type.Create();
        var member = table.GetType().GetProperties().Single(static member => member.PropertyType.IsGenericType);
        var (list, row) = ((IList)member.GetValue(table)!, member.PropertyType.GetGenericArguments()[0]);
        var count = languages.Contains(name) ? 0 : Rows;
        for (var i = 1; i <= count; i++) list.Add(Fill((Message)Activator.CreateInstance(row)!, i));
        return Encrypt(MessageCodec.Encode(table));
    }

    /// <summary>All members get a value, texts one that also those can read who look for numbers in it.</summary>
    static Message Fill(Message row, int number)
    {
        foreach (var member in row.GetType().GetProperties())
        {
            var type = member.PropertyType;
            if (!member.CanWrite || type == typeof(bool)) continue;
            object value = type == typeof(string) ? $"[{number},2,3]" : number;
            member.SetValue(row, Convert.ChangeType(value, type, CultureInfo.InvariantCulture));
        }
        return row;
    }

    byte[] Encrypt(byte[] content)
    {
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(deployment.FileKey);
        return aes.EncryptCbc(content, Convert.FromHexString(deployment.FileVector));
    }
}
