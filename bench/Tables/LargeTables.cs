/*
 * Acts as a package whose table files are made when first opened and then kept as encrypted bytes.
 * Opening a name finds the message type it stands for, fills its row list by reflection, encodes
 * and encrypts it. Callers load once with Rows at zero to learn the names, set Rows, call
 * Regenerate and load again, so that generation stays out of the measured pass.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Bench;

/// <summary>A package of generated, encrypted tables with equal row counts. The language tables stay empty.</summary>
sealed class LargeTables : IFileSource
{
    const string Folder = "assets/res/exlfile/", Extension = ".bytes";

    /// <summary>
    /// Compared with exact case against the name cut from the path.
    /// </summary>
    static readonly string[] languageTables = ["multilanguageecont", "systemlancodeecont", "difflanguageresecont"];

    readonly Deployment deployment = new();
    readonly ConcurrentDictionary<string, byte[]> files = [];

    /// <summary>Rows per table. Existing tables keep their size until <see cref="Regenerate"/> is called.</summary>
    public int Rows { get; set; }

    public string Path => "/package";

    /// <summary>
    /// Counts encrypted bytes of the tables opened so far. The cast makes the sum a long, since an
    /// int sum throws on overflow.
    /// </summary>
    public long Length => files.Values.Sum(static file => (long)file.Length);

    public int Count => files.Count;

    public bool Exists(string name) => name.StartsWith(Folder, StringComparison.Ordinal);

    /// <summary>
    /// Each call gets its own stream and position over the shared bytes. Concurrent first opens may
    /// generate a table twice, but one copy is kept.
    /// </summary>
    public Stream? Open(string name) => Exists(name) ? new MemoryStream(files.GetOrAdd(name, Generate)) : null;

    public IReadOnlyList<string> List(string folder) => [];

    public string? DiskPath(string name) => null;

    /// <summary>Rebuilds every table that has been opened so far.</summary>
    public void Regenerate()
    {
        // Keys is a snapshot, so entries can be replaced during the loop.
        foreach (var file in files.Keys) files[file] = Generate(file);
    }

    byte[] Generate(string file)
    {
        // "assets/res/exlfile/item.bytes" gives "item", which must match exactly one type,
        // "item_Assemble" in any case, or Single throws.
        var name = file[Folder.Length..^Extension.Length];
        var type = MessageTypes.All.Single(type => type.Name.Equals($"{name}_Assemble", StringComparison.OrdinalIgnoreCase));
        var table = type.Create();
        // The table's only generic property is its row list, and the type argument is the row
        // type.
        var member = table.GetType().GetProperties().Single(static member => member.PropertyType.IsGenericType);
        var (list, row) = ((IList)member.GetValue(table)!, member.PropertyType.GetGenericArguments()[0]);
        var count = languageTables.Contains(name) ? 0 : Rows;
        for (var i = 1; i <= count; i++) list.Add(Fill((Message)Activator.CreateInstance(row)!, i));
        return Encrypt(MessageCodec.Encode(table));
    }

    /// <summary>Sets the numeric and string members. Strings hold a list of numbers, which some tables parse.</summary>
    static Message Fill(Message row, int number)
    {
        foreach (var member in row.GetType().GetProperties())
        {
            var type = member.PropertyType;
            if (!member.CanWrite || type == typeof(bool)) continue;
            // Row 7 gets "[7,2,3]" in strings and 7 in numbers. ChangeType throws if a type cannot
            // hold the value, such as a byte from row 256 on.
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
