/*
 * Damages the local files of a fully updated game, then checks how the next starts deal with an
 * older version and with the damage. InstalledGame builds one such home for the test class, and
 * each test changes only its own copy. The theory cases carry plain names, which Damages and
 * Leftovers turn into actions on the data folder. Start runs the game on that folder until it has
 * updated or halted. AssertHeals calls it with the hostile server first, while the damage is still
 * there, and then with the real one.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>
/// A home folder with the last of three published versions, the optional files included. The package has the first.
/// </summary>
public sealed class InstalledGame : IAsyncLifetime
{
    readonly string root = Directory.CreateTempSubdirectory("vorn-home-").FullName;
    int copies;

    internal PublishedWorld World { get; private set; } = null!;

    /// <summary>The second and third version.</summary>
    internal string[] Versions { get; } = new string[2];

    public async ValueTask InitializeAsync()
    {
        World = await PublishedWorld.Start();
        World.Write("Content/lua/main.lua", "return 'old'");
        Versions[0] = World.Publish();
        World.Write("Content/lua/main.lua", "return 'new'");
        World.Write("Content/exlfile/items.file.bytes", "axe");
        World.Write("Content/notes/a.txt", "second");
        World.Write("Content/late/song.txt", "la");
        Versions[1] = World.Publish();
        using var game = new GameRun(World, OpenDisk(Path.Combine(root, "installed")), Web.CreateNetworkHandler);
        game.AssertUpdates();
        game.FetchOptional();
    }

    public async ValueTask DisposeAsync()
    {
        await World.DisposeAsync();
        Directory.Delete(root, recursive: true);
    }

    /// <summary>The data folder as the real game opens it.</summary>
    internal static IFileStore OpenDisk(string home) => new DesktopServices { Home = home }.AddTo(new AppSetup()).Persistent;

    /// <summary>
    /// The counter names the copies 1, 2 and so on, so no two tests share a folder, and "installed"
    /// is only read.
    /// </summary>
    internal string CopyHome()
    {
        var home = Path.Combine(root, $"{Interlocked.Increment(ref copies)}");
        Copy(Path.Combine(root, "installed"), home);
        return home;
    }

    internal static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var folder in Directory.GetDirectories(from)) Copy(folder, Path.Combine(to, Path.GetFileName(folder)));
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
    }
}

/// <summary>The table in the README of the update's folder: each local file, damaged in every way.</summary>
public sealed class LocalFileTests(InstalledGame installed) : IClassFixture<InstalledGame>
{
    const string Accepted = "accepted-signed.txt", OldSerial = "serial.txt", DownloadList = "res/hotInfo.txt";

    /// <summary>In the list of downloads, this is the version of their package.</summary>
    const string WrongPackage = "a wrong last digit in line 1";

    /// <summary>A name that ends with "*" stands for the first file that starts with it.</summary>
    static readonly string[] FilePaths =
    [
        "update.txt", OldSerial, Accepted, DownloadList, "res/info.txt", "res/opinfo.txt", "res/signed.txt",
        "res/lua/*", "res/notes/a.txt", "res/late/song.txt", "resHot/hotInfo.txt", "resHot/notes/a.txt",
    ];

    static readonly string[] FolderPaths = ["res", "resHot", "res/lua", "resHot/lua"];

    static readonly Dictionary<string, Action<string>> Damages = new()
    {
        ["missing"] = Delete,
        ["empty"] = path => Change(path, static _ => []),
        ["half"] = path => Change(path, static content => content[..(content.Length / 2)]),
        ["a wrong first digit"] = path =>
            Change(path, static content => WithWrongDigit(content, Array.FindIndex(content, IsDigit))),
        [WrongPackage] = path => Change(path, static content =>
        {
            // The added line end gives a file without one an end at its length. For
            // "20260102030405" the search runs back from index 13 and turns the last 5 into 9. A
            // carriage return before the line end is passed over, as it is no digit. The first
            // line must not be empty.
            var lineEnd = Array.IndexOf([.. content, (byte)'\n'], (byte)'\n');
            return WithWrongDigit(content, Array.FindLastIndex(content, lineEnd - 1, IsDigit));
        }),
        ["a folder"] = path =>
        {
            // The old file must go first, because no folder can be created over it. The inner file
            // means that only a recursive delete can clear the path again.
            Delete(path);
            Directory.CreateDirectory($"{path}/inner");
            File.WriteAllText($"{path}/inner/file", "other");
        },
        ["a file"] = path =>
        {
            Delete(path);
            File.WriteAllText(path, "other");
        },
        ["a link"] = path =>
        {
            // The copy must come before the delete, which takes the content away. The link then
            // leads to the same content outside the data folder.
            Copy(path, MovedPath(path));
            Delete(path);
            File.CreateSymbolicLink(path, MovedPath(path));
        },
        ["a dead link"] = path =>
        {
            // As nothing is copied to the target this time, the link leads nowhere.
            Delete(path);
            File.CreateSymbolicLink(path, MovedPath(path));
        },
    };

    /// <summary>
    /// What earlier clients, repairs and new packages leave. Receives the data folder and the version's serial.
    /// </summary>
    static readonly Dictionary<string, Action<string, string>> Leftovers = new()
    {
        ["the serial of an earlier client"] = LeaveSerial,
        ["a damaged serial of an earlier client"] = (data, serial) => LeaveSerial(data, $"9{serial[1..]}"),
        ["a serial, and no downloads"] = (data, serial) =>
        {
            // LeaveSerial removes the accepted list as well, so once the downloads are gone it is
            // the plain serial that must keep the older version out. Without it, the older version
            // gets in, as a test below shows.
            LeaveSerial(data, serial);
            Delete($"{data}/res");
        },
        ["a damaged serial, and the downloads of another package"] = (data, serial) =>
        {
            LeaveSerial(data, $"9{serial[1..]}");
            ReplacePackage(data);
        },
        ["no accepted list, and the downloads of another package"] = (data, _) =>
        {
            Delete($"{data}/{Accepted}");
            ReplacePackage(data);
        },
    };

    /// <summary>
    /// The damages that edit bytes are left out: on a folder, Change would only put a file in its
    /// place, which "a file" covers.
    /// </summary>
    static readonly string[] FolderDamages = ["missing", "a file", "a link", "a dead link"];

    /// <summary>
    /// Static fields are initialized in the order of the text, so this must stay below the four
    /// fields it reads. It makes 12 files times 8 damages plus 4 folders times 4, or 112 cases.
    /// </summary>
    public static readonly TheoryData<string, string> Cases = new(FilePaths
        .SelectMany(static path => Damages.Keys.Where(static damage => damage != "a file").Select(damage => (path, damage)))
        .Concat(FolderPaths.SelectMany(static path => FolderDamages.Select(damage => (path, damage)))));

    public static readonly TheoryData<string> LeftoverNames = new(Leftovers.Keys);

    [Theory]
    [MemberData(nameof(Cases))]
    public void Damaged_file_heals_at_the_next_start_and_lets_no_older_version_in(string name, string damage)
    {
        var home = installed.CopyHome();
        var path = Find($"{home}/data/{name}");
        Damages[damage](path);

        var network = AssertHeals(home);
        // The first line of the download list speaks for all downloads, so with a wrong package
        // there, more than the damaged file may be fetched.
        if (damage != WrongPackage || name != DownloadList) AssertFetchedOnly(network, name);

        // The next start has nothing to mend.
        network.Requested.Clear();
        Assert.Equal("return 'new'", Start(home, network, out _));
        AssertFetchedOnly(network, "");
    }

    [Theory]
    [MemberData(nameof(LeftoverNames))]
    public void Protection_against_older_versions_outlives_the_downloads(string name)
    {
        var home = installed.CopyHome();
        Leftovers[name]($"{home}/data", installed.Versions[1].Replace(".", ""));
        AssertHeals(home);
        Assert.False(File.Exists($"{home}/data/{OldSerial}"));
    }

    /// <summary>
    /// The limit of the protection: the package's own list is the only one left, and the offered version is newer.
    /// </summary>
    [Fact]
    public void Older_version_gets_in_after_all_newer_signed_lists_were_deleted()
    {
        var home = installed.CopyHome();
        Delete($"{home}/data/{Accepted}");
        Delete($"{home}/data/res");
        Assert.Equal("return 'old'", Start(home, new TamperingHandler(OfferOldVersion), out var hasOldVersion));
        Assert.True(hasOldVersion);
    }

    [Fact]
    public void Downloads_on_a_disk_that_is_not_there_wait_for_it()
    {
        var home = installed.CopyHome();
        Directory.Move($"{home}/data/res", $"{home}/downloads");
        // No folder can be created below a file.
        File.WriteAllText($"{home}/disk", "");
        Directory.CreateSymbolicLink($"{home}/data/res", $"{home}/disk/res");
        var network = new CachingHandler();
        // This message is among those that GameRun takes for a halt, so Update returns instead of
        // stepping until its timeout.
        Assert.Contains("can't be prepared", Start(home, network, out _));

        File.Delete($"{home}/disk");
        Directory.CreateDirectory($"{home}/disk");
        Directory.Move($"{home}/downloads", $"{home}/disk/res");
        Assert.Equal("return 'new'", Start(home, network, out _));
        AssertFetchedOnly(network, "");
    }

    [Theory]
    [InlineData("a", "a/b")]
    [InlineData("a/b", "a")]
    public void New_version_may_have_a_folder_with_the_name_of_an_old_file(string oldFile, string newFile)
    {
        var disk = InstalledGame.OpenDisk(installed.CopyHome());
        using var game = new GameRun(installed.World, disk, () => new CachingHandler());
        disk.Write($"res/{oldFile}", "old"u8);
        disk.Write($"resHot/{newFile}", "new"u8);
        var journal = new UpdateJournal();
        // The move is recorded before the delete, although the old file still blocks the new path.
        // Commit has to get the new file into place all the same.
        journal.Move($"{disk.Path}/resHot/{newFile}", $"{disk.Path}/res/{newFile}");
        journal.Delete($"{disk.Path}/res/{oldFile}");
        journal.Commit();
        Assert.Equal("new"u8, disk.Read($"res/{newFile}")!);
    }

    static void LeaveSerial(string data, string serial)
    {
        Delete($"{data}/{Accepted}");
        File.WriteAllText($"{data}/{OldSerial}", serial);
    }

    static void ReplacePackage(string data) => Damages[WrongPackage]($"{data}/{DownloadList}");

    /// <summary>Starts the game with a hostile server, then with the real one.</summary>
    CachingHandler AssertHeals(string home)
    {
        // The refusal must come while the files are still damaged; after a start with the real
        // server they would already be mended.
        Assert.Contains("is older than the accepted serial", Start(home, new TamperingHandler(OfferOldVersion), out _));
        var network = new CachingHandler();
        Assert.Equal("return 'new'", Start(home, network, out _));
        return network;
    }

    static void AssertFetchedOnly(CachingHandler network, string damaged)
    {
        var content = network.Requested.Where(static name => name.Contains('/') && name != "/");
        Assert.All(content, name => Assert.StartsWith(damaged.Split('*')[0], $"res/{name}"));
    }

    /// <summary>Runs the game until it has updated or refuses to. Returns its main script.</summary>
    string? Start(string home, HttpMessageHandler network, out bool hasOldVersion)
    {
        // A game that asks for a restart is disposed and opened again on the same home, for three
        // runs at most.
        for (var run = 0; ; run++)
        {
            Assert.True(run < 3);
            using var game = new GameRun(installed.World, InstalledGame.OpenDisk(home), () => network);
            var isUpdated = game.Update();
            if (game.IsRestarting) continue;
            // VerifyInstalledVersion expects every listed file on disk, the optional ones
            // included, so they must be fetched before it.
            if (isUpdated) game.FetchOptional();
            hasOldVersion = isUpdated && game.VerifyInstalledVersion(installed.World) != installed.Versions[1];
            return isUpdated ? game.RunScript("lua/main") : string.Join('\n', game.Errors);
        }
    }

    /// <summary>
    /// Offers the second version, which was really published: older than the installed third, but
    /// newer than the package's first. Both fields must name the same version, so the address is
    /// changed along with the list.
    /// </summary>
    HttpContent? OfferOldVersion(string path, byte[] body) => path != "/" ? null : new ByteArrayContent(
        TamperingHandler.EditJson(body, response =>
        {
            response["data"] = $"{installed.Versions[0]}\r\n000000000000\r\n";
            response["opurl"] = ((string)response["opurl"]!).Replace(installed.Versions[1], installed.Versions[0]);
        }));

    static string Find(string path) =>
        path.EndsWith('*') ? Directory.GetFiles(Path.GetDirectoryName(path)!).Order().First() : path;

    /// <summary>
    /// Afterwards the path is free and its parent folder exists, so callers can create something
    /// there at once. File.Delete accepts a missing file but throws if the parent is missing, hence
    /// the last case.
    /// </summary>
    static void Delete(string path)
    {
        if (Directory.Exists(path)) Directory.Delete(path, recursive: true);
        else if (Directory.Exists(Path.GetDirectoryName(path))) File.Delete(path);
        else Directory.CreateDirectory(Path.GetDirectoryName(path)!);
    }

    static void Change(string path, Func<byte[], byte[]> change)
    {
        // A missing file is damaged as if it held these 14 digits: "half" leaves "2026010", and a
        // wrong first digit gives "90260102030405". The content is read before Delete, which also
        // clears away a link so that the write doesn't follow it.
        var content = File.Exists(path) ? File.ReadAllBytes(path) : "20260102030405"u8.ToArray();
        Delete(path);
        File.WriteAllBytes(path, change(content));
    }

    static void Copy(string path, string copy)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
        if (Directory.Exists(path)) InstalledGame.Copy(path, copy);
        else if (File.Exists(path)) File.Copy(path, copy);
        else File.WriteAllText(copy, "other");
    }

    /// <summary>A path in the home folder, but outside the data.</summary>
    static string MovedPath(string path) => path.Replace("/data/", "/moved/");

    static bool IsDigit(byte character) => character is >= (byte)'0' and <= (byte)'9';

    /// <summary>
    /// Changes the array in place. The chosen byte is sure to differ afterwards, as 9 becomes 8 and
    /// anything else 9. Without a digit the index is -1 and the first byte is changed, so the
    /// content needs at least one byte.
    /// </summary>
    static byte[] WithWrongDigit(byte[] content, int index)
    {
        if (index < 0) index = 0;
        content[index] = content[index] == '9' ? (byte)'8' : (byte)'9';
        return content;
    }
}
