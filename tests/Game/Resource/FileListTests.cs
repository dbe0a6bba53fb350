/*
 * Checks the lists of game files and what is decided from them: stored names, what to download or
 * delete, progress, and the folder to download from. Read parses a list, and Describe flattens it
 * into one string, so that a whole result can be compared at once. The later tests go through the
 * static LoadResPolicy, which needs InitAllPairs before ReadPairFileData fills the list of a
 * location. Files live in the memory of a ContentStage, so deletions can be seen in its Downloads.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class FileListTests : IDisposable
{
    readonly ContentStage content = new();

    Files Files => content.Stage.App.Files;

    public void Dispose() => content.Dispose();

    /// <summary>
    /// A list has two header lines, then one line per file with path, hash and size; optional files
    /// follow a line with [op].
    /// </summary>
    static FileInfoDicPair Read(EPairType type, string list)
    {
        var pair = new FileInfoDicPair(type);
        pair.ReadFile(list);
        return pair;
    }

    /// <summary>
    /// Tells a list that doesn't exist, none, from one without files, which gives an empty string.
    /// </summary>
    static string Describe(FileInfoDic? files) =>
        files == null ? "none" : string.Join(" ", files.All.Select(file => $"{file.RelatePath}={file.MD5}:{file.FileSize}"));

    // Client and server must agree on these names, so the expected hashes were computed independently.
    [Theory]
    [InlineData("exlfile/constecont", "", ResExtType.Excel, "36164730ba7ea8c1ea84fe3633e17a27.bytes")]
    [InlineData(@"exlfile\constecont", "00", ResExtType.Excel, "36164730ba7ea8c1ea84fe3633e17a27.bytes")]
    [InlineData("exlfile/constecont", "01", ResExtType.Excel, "54e42e805922ced32ad5daa00ce6173d.bytes")]
    [InlineData("scene/go/lookout.bndl", "", null, "fa857a04bde9db8961864d132f1cf89b.bndl")]
    [InlineData("lua/ui/main", "", ResExtType.Lua, "lua/ui/0997bd443470004ed1dcc28cd2ecabf9.txt")]
    [InlineData(@"lua\main", "", ResExtType.Lua, "lua/0997bd443470004ed1dcc28cd2ecabf9.txt")]
    public void Stored_names_are_hashes_of_logical_ones(string path, string key, ResExtType? type, string expected)
    {
        // ContentStage has switched hashing off. The cases show that backslashes count as slashes,
        // and that key 00 equals no key while 01 changes the hash. Lua files keep their folder and
        // hash only the file name, so main has the same hash in both folders.
        Md5.NeedMD5 = true;
        Assert.Equal(expected, type is { } kind
            ? Md5.ChangeFileNameToMd5(path, key, kind, withExtName: true)
            : Md5.ChangeFileNameToMd5(path, key));
    }

    [Fact]
    public void File_list_is_parsed_leniently_and_written_in_normal_form()
    {
        Config.packageVersion = "1.0.0";
        Config.versionSecondLine = "000000000000";
        // The blank line and the one with two fields are dropped, and the carriage return doesn't
        // end up in the size. b ends with size 0, because the size on its last line isn't a
        // number.
        var required = "lua/a.txt 1 2.5\r\n\nbroken 1\n b 1 1\nb 1 many";
        // Here the fourth field, the second [op] and the repeated a disappear, and the size is
        // written back as 1234568.
        var optional = "c 1 1234567.9 more\n[op]\na 1 1\na 1 1";
        var pair = Read(EPairType.Persistent, $"1.0.1|1.0.0\n000000000000\n{required}\n[op]\r\n{optional}");
        Assert.Equal("lua/a.txt=1:2.5 b=1:0", Describe(pair.GetHotInfoDic));
        Assert.Equal("1.0.1|1.0.0\n000000000000\nlua/a.txt 1 2.5\nb 1 0\n[op]\nc 1 1234568\na 1 1\n", pair.GetFileData());
        // The second line is always taken as a header, so this list has no files.
        Assert.Equal("", Describe(Read(EPairType.Persistent, "1.0.1\na 1 1").GetHotInfoDic));

        pair.WriteFile();
        // Adds the text to the stored file as it is; the container below reads both writes back
        // and splits the first line at the bar.
        pair.AppendFile("d 1 1\n");
        var kept = new InfoContainer(EInfoContainerType.Base);
        Assert.Equal(("1.0.1", "1.0.0", "000000000000"), (kept.Version, kept.PackageVerion, kept.SecondLine));
        Assert.EndsWith("a 1 1\nd 1 1\n", kept.Content);
    }

    [Fact]
    public void Newer_file_version_replaces_and_deletes_the_old_one()
    {
        Files.Write(PathManager.BaseInfoPath + "a", [1]);
        Files.Write(PathManager.BaseInfoPath + "b", [1]);
        // The path that climbs out of the folder is rejected, and d loses its leading slash.
        var pair = Read(EPairType.Persistent, "1\ncode\na 1 1\nb 1 1\nc 1 1\n../a 1 1\n/d 1 1");
        // The hash differs, so the stored file a is outdated and gets deleted. For b below the
        // hash is the same: its entry moves to the optional list too, but the file stays.
        pair.AddOp(new FileInfoData("a", "2", 1, EResType.None));
        pair.AddOp(new FileInfoData("b", "1", 1, EResType.None));
        Assert.Equal("c=1:1 d=1:1 | a=2:1 b=1:1", $"{Describe(pair.GetHotInfoDic)} | {Describe(pair.GetOpInfoDic)}");
        Assert.Equal(["res/b"], content.Downloads.List(""));
        var missing = new Queue<FileInfoData>();
        pair.CheckHotResIsExist(missing);
        // Neither file was ever written; they are queued in reverse list order.
        Assert.Equal(["d", "c"], missing.Select(file => file.RelatePath));
    }

    /// <summary>
    /// The size sums the held files that are still wanted with the same hash: 1 + 2 in the first
    /// case, only a in the second. A changed file such as b is both fetched with its new hash and
    /// dropped with its old one. If one list is empty, the result that can't have entries is null,
    /// not an empty list.
    /// </summary>
    [Theory]
    [InlineData("a 1 1\nb 1 2", "a 1 1\nb 1 2", "", "", 3)]
    [InlineData("a 1 1\nb 1 2", "b 2 4\nc 1 8\na 1 1", "b=2:4 c=1:8", "b=1:2", 1)]
    [InlineData("", "a 1 1", "a=1:1", "none", 0)]
    [InlineData("a 1 1", "", "none", "a=1:1", 0)]
    public void Comparing_lists_finds_files_to_download_and_to_delete(
        string held, string wanted, string fetch, string drop, float size)
    {
        var there = 0f;
        FileInfoCompare.CompareFileInfo(
            Read(EPairType.FromServer, $"1\ncode\n{held}").GetHotInfoDic,
            Read(EPairType.FromServer, $"1\ncode\n{wanted}").GetHotInfoDic,
            out var toAdd,
            out var toDelete,
            ref there);
        Assert.Equal((fetch, drop, size), (Describe(toAdd), Describe(toDelete), there));
    }

    [Fact]
    public void Only_missing_optional_files_are_downloaded()
    {
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\ncode\nhot 1 1\n[op]\nkept 1 1000\nold 1 2000");
        Files.Write(PathManager.BaseInfoPath + "old", [1]);
        var offered = Read(EPairType.FromServer, "1\ncode\nhot 1 1\nkept 1 1000\nold 2 2500\nnew 1 500");
        LoadResPolicy.SaveOptionalList(offered.GetHotInfoDic);
        // Saving the list alone offers nothing; the two calls that follow work out what is
        // missing.
        Assert.False(LoadResPolicy.IsResOpOnServer("new"));
        LoadResPolicy.AnalyseOptionalList();
        LoadResPolicy.OnLoadOptionalRes();
        Assert.Equal(["new", "old"], new[] { "hot", "kept", "new", "old" }.Where(LoadResPolicy.IsResOpOnServer));
        // The total is 1000 + 2500 + 500, without hot, which is a required file. Only kept is up
        // to date, so 1000 of 4000 are there.
        Assert.Equal("1.00M/4.00M", LoadResPolicy.GetOptionalProgress());
        // The outdated file stays in place until its replacement has been downloaded.
        Assert.True(Files.Exists(PathManager.BaseInfoPath + "old"));

        LoadResPolicy.AddPersistentPathToLocalInfo("new", bOpCount: true);
        // new adds its 500 to the 1000 of kept.
        Assert.Equal((1500, 4000), (LoadResPolicy.GetOpResDownCount(), LoadResPolicy.GetOpResMaxCount()));
        Assert.True(LoadResPolicy.IsResExist(EFileSources.PersistentPath, "new"));
        LoadResPolicy.OpResDownFinish();
        // Finishing sets the progress to the full total, although old was never added.
        Assert.Equal("4.00M/4.00M", LoadResPolicy.GetOptionalProgress());
    }

    [Fact]
    public void Committing_an_update_keeps_its_downloaded_files()
    {
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\ncode\na 1 1");
        // The new content is on disk while the list still has the old hash. Committing must not
        // delete it as outdated, as AddOp would.
        Files.Write(PathManager.BaseInfoPath + "a", [2]);
        LoadResPolicy.AddTempPersistentPathToLocalInfo(new FileInfoData("a", "2", 1, EResType.Hot));
        LoadResPolicy.SaveTempToPersistent();
        Assert.Equal("a=2:1", Describe(LoadResPolicy.FindPairByType(EPairType.Persistent)!.GetHotInfoDic));
        Assert.Empty(LoadResPolicy.CheckPersistentRes());
    }

    [Fact]
    public void New_installation_discards_all_downloads()
    {
        var posted = 0;
        NotificationManager.Instance.AddCommand(NoticeCommand.ON_OVER_INSTALL, _ => posted++);
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\ncode\na 1 1");
        LoadResPolicy.ReadPairFileData(EPairType.InPackage, "1\ncode\nb 1 1");
        foreach (var path in new[] { "res/lua/a", "resHot/hotInfo.txt", "other" }) content.Downloads.Put(path, []);
        LoadResPolicy.OnOverInstall();
        // Both download folders are emptied, and files outside them are left alone.
        Assert.Equal(["other"], content.Downloads.List(""));
        Assert.False(LoadResPolicy.IsResExist(EFileSources.PersistentPath, "a"));
        Assert.True(LoadResPolicy.IsResExist(EFileSources.DataPath, "b"));
        // The notice is posted once, and the app ends with the code that asks for a restart.
        Assert.Equal((1, App.RestartCode), (posted, content.Stage.App.ExitCode));
    }

    [Fact]
    public void Download_folder_depends_on_version_and_level()
    {
        Config.targetVersion = "1.2.3";
        // The version goes between the base address and the folder, which is the optional one
        // unless resources are being checked.
        Assert.Equal("https://content.invalid/android/1.2.3/optional/res/", PathManager.WebPath);
        PathManager.VornPHPAdress = "https://other";
        LevelManager.Instance.IsCheckingRes = true;
        Assert.Equal("https://other/1.2.3/hot/res/", PathManager.WebPath);
    }
}
