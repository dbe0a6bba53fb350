/*
 * Exercises Files, which resolves an address to a package, persistent or cache store, over memory,
 * folder and zip packages. Make builds the stores for a given kind, and the tests then go through
 * the same Files calls whatever lies below. Disk and Write bypass Files: they work on real paths
 * in a temporary folder, to prepare a state or to check what truly happened there. Sources that
 * need closing are collected in a list, which Dispose works through before it deletes the folder.
 */
using System.IO.Compression;
using System.Text;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>Each test runs on disk and in memory; both must behave the same.</summary>
public sealed class FileTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so cases do not see each
    /// other's files.
    /// </summary>
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-files-");
    readonly List<IDisposable> open = [];

    public void Dispose()
    {
        // Packages are closed first, because Windows refuses to delete a file that is still open.
        open.ForEach(thing => thing.Dispose());
        folder.Delete(recursive: true);
    }

    string Disk(string name) => Path.Combine(folder.FullName, name);

    Files Make(string kind)
    {
        if (kind == "memory")
        {
            // These entries must match the ones written to disk below, as the tests expect the
            // same content for each kind.
            var package = new MemoryFiles("/app");
            package.Put("assets/res/a", "packed"u8.ToArray());
            package.Put("assets/Resources/Loading/hot_tip.txt", "tips"u8.ToArray());
            return new Files(package, new MemoryFiles("/keep"), new MemoryFiles("/cache"));
        }
        Write("app/assets/res/a", "packed");
        Write("app/assets/Resources/Loading/hot_tip.txt", "tips");
        // The base folder is left out of the entry names, so they start with "assets/" as they do
        // in the other kinds.
        if (kind == "zip") ZipFile.CreateFromDirectory(Disk("app"), Disk("app.zip"));
        var source = Files.OpenPackage(Disk(kind == "zip" ? "app.zip" : "app"));
        if (source is IDisposable disposable) open.Add(disposable);
        // Building the stores also creates the keep and cache folders, which later tests count on.
        return new Files(source, new DiskFiles(Disk("keep")), new DiskFiles(Disk("cache")));
    }

    void Write(string name, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Disk(name))!);
        File.WriteAllText(Disk(name), text);
    }

    [Theory]
    [InlineData("memory")]
    [InlineData("folder")]
    [InlineData("zip")]
    public void Every_path_and_URL_form_resolves_to_its_file(string kind)
    {
        var files = Make(kind);
        var (package, persistent) = (files.DataPath, files.PersistentPath);
        files.Write($"{persistent}/res/b", "kept"u8);
        foreach (var start in new[] { "", "file://", "jar:file://", "file:///" })
        {
            Assert.Equal("packed", files.ReadText($"{start}{package}!/assets/res/a"));
            Assert.Equal("kept", files.ReadText($"{start}{persistent}/res/b"));
            // A backslash counts as a separator, and a doubled slash as a single one.
            Assert.Equal("kept", files.ReadText($"{start}{persistent}\\res//b"));
        }
        var tips = package + "!/assets/Resources/Loading/hot_tip.txt";
        // The order is ordinal: "Resources" comes before "res" because an upper-case 'R' sorts
        // before a lower-case 'r'.
        Assert.Equal([tips, package + "!/assets/res/a"], files.List(package + "!/"));
        // Built-in files are looked up below assets/Resources, with or without their extension.
        Assert.Equal("tips", Encoding.UTF8.GetString(files.ReadBuiltIn("Loading/hot_tip")!));
        Assert.Equal("tips", Encoding.UTF8.GetString(files.ReadBuiltIn("Loading/hot_tip.txt")!));
        Assert.Null(files.ReadBuiltIn("Loading/none"));
        // A folder is not a file, so reading it gives null as for a missing file.
        Assert.Null(files.Read($"{package}!/assets/res"));
        Assert.Throws<IOException>(() => files.Write($"{package}!/assets/res/a", "x"u8));
    }

    [Theory]
    [InlineData("memory")]
    [InlineData("folder")]
    public void Files_are_written_moved_and_deleted(string kind)
    {
        var files = Make(kind);
        var root = files.PersistentPath;
        files.Write(root + "/res/a/b.txt", "long text"u8);
        // The second text is shorter on purpose. If the file were not truncated, "shorttext" would
        // remain, and the append below would give "shorttexter".
        files.Write(root + "/res/a/b.txt", "short"u8);
        files.Append(root + "/res/a/b.txt", "er"u8);
        // Append has to create a file that does not exist yet.
        files.Append(root + "/res/log.txt", "new"u8);
        Assert.Equal(("shorter", "new"), (files.ReadText(root + "/res/a/b.txt"), files.ReadText(root + "/res/log.txt")));
        // The target already exists and must be replaced.
        files.Move(root + "/res/log.txt", root + "/res/a/b.txt");
        Assert.Equal([root + "/res/a/b.txt"], files.List(root + "/"));
        Assert.Equal("new", files.ReadText(root + "/res/a/b.txt"));
        // This name also begins with "res", so deleting the res folder must compare whole path
        // parts to spare it.
        files.Write(root + "/resHot/c", "other"u8);
        files.Delete(root + "/res/");
        // Deleting something that never existed must not throw.
        files.Delete(root + "/never/was");
        // Sync a durable file, a file that was moved away, and a missing folder.
        files.Write(root + "/resHot/d", "last"u8, durable: true);
        foreach (var name in new[] { "/resHot/d", "/res/log.txt", "/never/was" }) files.Sync(root + name);
        files.Delete(root + "/resHot/d");
        Assert.Equal([root + "/resHot/c"], files.List(root));
        Assert.True(files.FreeSpace > 0);
    }

    [Theory]
    [InlineData("memory")]
    [InlineData("folder")]
    public void Abandoned_write_keeps_the_old_file(string kind)
    {
        var files = Make(kind);
        var address = files.PersistentPath + "/res/a";
        files.Write(address, "old"u8);
        // The new content is written and flushed, but disposing the file is not enough to make it
        // replace the old one.
        using (var file = files.Create(address))
        {
            file.Content.Write("half"u8);
            file.Content.Flush();
            Assert.Equal("old", files.ReadText(address));
        }
        Assert.Equal("old", files.ReadText(address));
        Assert.Equal([address], files.List(files.PersistentPath));
        // List might hide a temporary file, so the real folder is counted as well.
        Assert.True(kind == "memory" || Directory.GetFiles(Disk("keep/res")).Length == 1);
    }

    /// <summary>{0} is the persistent folder. A file named "secret" is stored next to that folder.</summary>
    [Theory]
    [InlineData("{0}/../secret")]
    [InlineData("{0}/res/../../secret")]
    [InlineData("{0}/res/..\\..\\secret")]
    [InlineData("{0}\\..\\secret")]
    [InlineData("file://{0}/../secret")]
    [InlineData("file://{0}/./../secret")]
    [InlineData("{0}/.. /secret")]
    [InlineData("{0}/.../secret")]
    [InlineData("{0}/../keep/../secret")]
    [InlineData("{0}/{0}/../../secret")]
    [InlineData("{0}/C:/secret")]
    [InlineData("{0}/C:secret")]
    [InlineData("{0}/a:stream")]
    [InlineData("{0}/a\0/../../secret")]
    [InlineData("{0}/NUL")]
    [InlineData("{0}/res/con.txt")]
    [InlineData("{0}/link/secret")]
    [InlineData("{0}/linkedfile")]
    [InlineData("{0}/deadlink")]
    [InlineData("{0}er/secret")]
    [InlineData("{0}/..")]
    [InlineData("{0}")]
    [InlineData("secret")]
    [InlineData("../secret")]
    [InlineData("/etc/hostname")]
    [InlineData("file:///etc/hostname")]
    [InlineData("jar:file:///etc/hostname")]
    [InlineData("")]
    public void Paths_cannot_escape_their_root_folder(string attack)
    {
        var files = Make("folder");
        // The folder "keeper" begins with the name of the root folder "keep", so the case
        // "{0}er/secret" would pass a plain text comparison of prefixes.
        Write("secret", "mine");
        Write("keeper/secret", "mine");
        Directory.CreateSymbolicLink(Disk("keep/link"), folder.FullName);
        File.CreateSymbolicLink(Disk("keep/linkedfile"), Disk("secret"));
        // The target "made" does not exist. A write that followed this link would create it, and
        // the folder listing at the end would show it.
        File.CreateSymbolicLink(Disk("keep/deadlink"), Disk("made"));
        var address = string.Format(null, attack, files.PersistentPath);

        // Calls that read treat a refused address as missing, while calls that change something
        // throw an IOException.
        Assert.False(files.Exists(address));
        Assert.Null(files.Read(address));
        Assert.Null(files.DiskPath(address));
        // An empty list is not demanded, because "{0}" is the root itself, which may be listed.
        Assert.DoesNotContain(files.List(address), found => found.Contains("secret"));
        Assert.ThrowsAny<IOException>(() => files.Write(address, "x"u8));
        Assert.ThrowsAny<IOException>(() => files.Append(address, "x"u8));
        Assert.ThrowsAny<IOException>(() => files.Delete(address));
        Assert.ThrowsAny<IOException>(() => files.CreateFolder(address));
        // The target is a valid address, so the exception must come from the source.
        Assert.ThrowsAny<IOException>(() => files.Move(address, files.PersistentPath + "/taken"));
        Assert.Equal(("mine", "mine"), (File.ReadAllText(Disk("secret")), File.ReadAllText(Disk("keeper/secret"))));
        // The exact listing shows that no call left a new entry next to the root.
        Assert.Equal(["app", "cache", "keep", "keeper", "secret"], folder.GetFileSystemInfos().Select(info => info.Name).Order());
    }

    [Fact]
    public void File_of_absurd_length_counts_as_missing()
    {
        // 3 GiB is more than a byte array can hold, so the file cannot be returned in one piece.
        // Read must answer null and not throw.
        using (var file = File.Create(Disk("damaged"))) file.SetLength(3L << 30);
        IFileStore store = new DiskFiles(Disk(""));
        Assert.Null(store.Read("damaged"));
    }

    [Fact]
    public void Zip_entry_name_cannot_escape_the_package()
    {
        using (var zip = ZipFile.Open(Disk("app.zip"), ZipArchiveMode.Create))
        {
            // ZipArchive stores the entry name as given, including the step to the parent folder.
            using var entry = zip.CreateEntry("../secret").Open();
            entry.Write("x"u8);
        }
        using var package = new ZipFiles(Disk("app.zip"));
        var files = new Files(package, new DiskFiles(Disk("keep")), new DiskFiles(Disk("cache")));
        Assert.Null(files.Read(package.Path + "!/../secret"));
        // No "secret" may appear here, neither inside nor beside the package.
        Assert.Equal(["app.zip", "cache", "keep"], folder.GetFileSystemInfos().Select(info => info.Name).Order());
    }

    [Theory]
    [InlineData("a missing folder", true)]
    [InlineData("an empty folder", true)]
    [InlineData("moved downloads", true)]
    [InlineData("a folder with other files", false)]
    [InlineData("a file", false)]
    [InlineData("itself", false)]
    public void Download_folder_may_be_a_link_to_a_folder_of_its_own(string target, bool isUsed)
    {
        // At most one of these conditions holds. "a missing folder" matches none, so its link
        // points to nothing until the first write.
        if (target == "an empty folder") Directory.CreateDirectory(Disk("big/vorn"));
        if (target == "moved downloads") Write("big/vorn/hotInfo.txt", "list");
        if (target == "a folder with other files") Write("big/vorn/photo", "mine");
        if (target == "a file") Write("big/vorn", "mine");
        Directory.CreateDirectory(Disk("data"));
        // For "itself" the link leads back to its own path and can never be resolved.
        Directory.CreateSymbolicLink(Disk("data/res"), Disk(target == "itself" ? "data/res" : "big/vorn"));
        var disk = new DesktopServices { Home = folder.FullName }.AddTo(new AppSetup()).Persistent;

        disk.Write("resHot/a", "moved"u8);
        disk.Move("resHot/a", "res/lua/a");
        disk.Write("res/b", "written"u8);
        Assert.Equal("moved"u8, disk.Read("res/lua/a")!);
        // The file hotInfo.txt exists in the "moved downloads" case alone, so it is left out of
        // the comparison.
        Assert.Equal(["res/b", "res/lua/a"], disk.List("").Except(["res/hotInfo.txt"]));
        // The link is followed when its target is missing, empty or holds earlier downloads. For
        // other targets the files land elsewhere, although the reads and writes above work just
        // the same.
        Assert.Equal(isUsed, File.Exists(Disk("big/vorn/lua/a")));
        // A link is accepted at res itself but not below it. If this one were followed,
        // "res/link/data/res/b" would reach the file "res/b" written above and Exists would be
        // true.
        Directory.CreateSymbolicLink(Disk("data/res/link"), folder.FullName);
        Assert.False(disk.Exists("res/link/data/res/b"));

        disk.Delete("res");
        Assert.Empty(disk.List(""));
        // Content that was there before and does not belong to the downloads must survive the
        // delete.
        if (target == "a folder with other files") Assert.Equal("mine", File.ReadAllText(Disk("big/vorn/photo")));
        if (target == "a file") Assert.Equal("mine", File.ReadAllText(Disk("big/vorn")));
    }
}
