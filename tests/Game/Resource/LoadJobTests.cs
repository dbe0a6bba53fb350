/*
 * Checks how LoadController queues, limits, retries, stores and decodes load jobs, against a fake
 * package, download folder and web server. A test places files or web responses, sets the policy
 * or encryption if it matters, requests assets and then steps the stage, because queued jobs
 * advance with its frames. Finished jobs report to Note, whose lines in the loaded list show both
 * the results and their order. Scripts differ: they load within the call and need no step.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class LoadJobTests : IDisposable
{
    readonly ContentStage content = new();
    readonly List<string> loaded = [];

    GameStage Stage => content.Stage;

    static LoadController Loads => LoadController.Instance;

    public void Dispose() => content.Dispose();

    /// <summary>
    /// Keeps null and empty bytes apart: null gives "path: none", while an empty array gives "path:
    /// " with nothing after it.
    /// </summary>
    void Note(string path, object? result) =>
        loaded.Add($"{path}: {(result is byte[] bytes ? Encoding.UTF8.GetString(bytes) : result?.ToString() ?? "none")}");

    /// <summary>
    /// Passing false for bDecrypt doesn't keep the text encrypted: the tests that set AES.NeedAES
    /// still get plain text through this helper.
    /// </summary>
    void LoadText(string path) => Loads.LoadTextFileAsset(path, Note, ResExtType.Excel, bDecrypt: false);

    /// <summary>Requests texts from an unresponsive server, so that their jobs never finish.</summary>
    void LoadEndlessly(int count)
    {
        LoadResPolicy.SetPolicy(7);
        for (var i = 0; i < count; i++)
        {
            content.Web.NeverRespond($"{ContentStage.Server}{i}.bytes");
            LoadText($"{i}");
        }
    }

    [Theory]
    [InlineData(false, false, 240)]
    [InlineData(false, true, 8)]
    [InlineData(true, true, 20)]
    public void Game_state_limits_the_number_of_concurrent_jobs(bool checking, bool running, int expected)
    {
        if (running) EmptyMap.Start();
        // 250 requests exceed the highest expected limit, 240, so the limit decides the result in
        // each case.
        LoadEndlessly(250);
        LevelManager.Instance.IsCheckingRes = checking;
        // The assertions expect the optional folder's address in each case, so the hot folder is
        // pointed there while resources are being checked.
        if (checking) Config.hot = Config.optionalPath;
        Stage.Step(frames: 3);
        Assert.Equal(expected, content.Web.Requests.Count);
        // Jobs start in the order of their requests: with a limit of 8, the last address ends in
        // 7.bytes.
        Assert.Equal($"{ContentStage.Server}{expected - 1}.bytes", content.Web.Requests[^1].Address);
    }

    [Fact]
    public void Downloads_wait_until_nothing_else_is_queued_and_a_reset_drops_them()
    {
        content.InstallText("a.bndl");
        var fetched = new FileInfoData("f", "1", 1, EResType.Hot);
        content.Web.Respond($"{ContentStage.Server}f", "new");
        Loads.LoadFromResServer(fetched, Note);
        // Requested after the download but served before it, which is why the first step sends no
        // web request.
        Loads.LoadAssetBundleRes("a.bndl", null);
        Stage.Step();
        Assert.Empty(content.Web.Requests);
        Stage.Step(frames: 4);
        Assert.Equal(["f: True"], loaded);
        Assert.Equal(LoadType.Finish, fetched.SetFinishState(true));

        Loads.LoadFromResServer(fetched, Note);
        // The download is still queued here. If it survived the reset, it would add a second line
        // to the list.
        Loads.OnReset();
        Stage.Step(frames: 4);
        Assert.Single(loaded);
    }

    [Fact]
    public void Reset_does_not_exceed_the_job_limit()
    {
        EmptyMap.Start();
        LoadResPolicy.SetPolicy(7);
        for (var i = 0; i < 8; i++) LoadText($"soon{i}");
        Stage.Step();
        // The reset follows a step, so that the eight jobs that fill the limit of a running map
        // have already started.
        Loads.OnReset();
        // The old jobs finally fail one by one; still only eight new jobs may run.
        LoadEndlessly(20);
        Stage.Step(frames: 20);
        // The new requests stay open, so their number equals the number of new jobs running at
        // once. An old job that ends after the reset must not raise it above eight.
        Assert.Equal(8, content.Web.Requests.Count(request => !request.Address.Contains("soon")));
    }

    [Fact]
    public void Unreadable_file_is_tried_four_times_and_finally_in_another_folder()
    {
        LoadResPolicy.SetPolicy(0);
        LoadResPolicy.InitAllPairs();
        // The list claims that the file is in the download folder, although nothing is stored
        // there.
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\ncode\ntable.bytes 0 1");
        LoadText("table");
        Stage.Step(frames: 10);
        var hot = ContentStage.Server.Replace("optional", "hot");
        // The web requests go to the optional folder once and then to the hot folder twice.
        Assert.Equal(
            [$"{ContentStage.Server}table.bytes", $"{hot}table.bytes", $"{hot}table.bytes"],
            content.Web.Requests.Select(request => request.Address));
        Assert.Equal(["table: none"], loaded);
        Assert.Equal(2, Stage.Errors.Count(error => error.EndsWith("(table)[table.bytes]")));
    }

    [Fact]
    public void Downloads_outlast_a_short_loss_of_the_network_without_blocking_other_jobs()
    {
        EmptyMap.Start();
        LoadResPolicy.SetPolicy(7);
        content.Web.IsOffline = true;
        for (var i = 0; i < 9; i++)
        {
            content.Web.Respond($"{ContentStage.Server}{i}.bytes", "rows");
            LoadText($"{i}");
        }
        Stage.Step(frames: 60);
        // A running map allows eight jobs. All nine requests were sent, so a job that waits for
        // its retry doesn't occupy a place.
        Assert.Equal(9, content.Web.Requests.Count);
        Stage.Step(frames: 180);
        // Nine first tries and one retry for each make 18.
        Assert.Equal(18, content.Web.Requests.Count);

        content.Web.IsOffline = false;
        Stage.Step(frames: 120);
        Assert.Equal(Enumerable.Range(0, 9).Select(static i => $"{i}: rows"), loaded.Order());
    }

    [Fact]
    public void Downloaded_text_is_stored_encrypted_and_returned_decrypted()
    {
        AES.NeedAES = true;
        Md5.NeedMD5 = true;
        LoadResPolicy.SetPolicy(7);
        // The server and the download folder know the file by this hashed name, while the job is
        // requested and reported under the plain one.
        var name = Md5.ChangeFileNameToMd5("exlfile/t", "", ResExtType.Excel, true);
        var secret = Encrypt("rows");
        content.Web.Respond(ContentStage.Server + name, secret);
        LoadText("exlfile/t");
        Stage.Step(frames: 3);
        Assert.Equal(["exlfile/t: rows"], loaded);
        // The file keeps the server's encrypted bytes; decryption affects just the result that is
        // handed to the callback.
        Assert.Equal(secret, Stage.App.Files.Read(PathManager.PersistentDataPath + name));
    }

    // A corrupt file, or one encrypted with another key, ends its job like a missing file.
    [Fact]
    public void Text_that_cannot_be_decrypted_loads_as_null()
    {
        AES.NeedAES = true;
        content.Package.Put("assets/res/t.bytes", "no ciphertext"u8.ToArray());
        content.Package.Put("assets/res/empty.bytes", []);
        LoadText("t");
        LoadText("empty");
        Stage.Step(frames: 3);
        // An empty file is a valid result even with encryption on, whereas text that fails to
        // decrypt gives null.
        Assert.Equal(["t: none", "empty: "], loaded);
    }

    [Fact]
    public void Bundle_on_the_server_is_downloaded_recorded_and_opened()
    {
        OfferOptional("hill.bndl 2 10");
        // The local list records version 1 of the bundle while the server offers version 2, so the
        // bundle must be fetched.
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\ncode\n[op]\nhill.bndl 1 10");
        content.Web.Respond($"{ContentStage.Server}hill.bndl",
            ContentStage.Bundle("hill.bndl", ("hill", "data", "new"u8.ToArray())));
        // This has to follow OfferOptional, which sets policy 5.
        LoadResPolicy.SetPolicy(7);
        Loads.LoadAssetBundleRes("hill.bndl", Note);
        Loads.LoadAssetBundleRes("unknown.bndl", Note);
        Stage.Step(frames: 3);
        // The unknown bundle is in neither list. It ends first, without a request, although it was
        // requested last.
        Assert.Equal(["unknown.bndl: none", "hill.bndl: Vorn.Engine.Bundle"], loaded);
        Assert.Equal("2", LoadResPolicy.FindPairByType(EPairType.Persistent)!.FindFileInfoData("hill.bndl")!.MD5);
        Assert.True(Stage.App.Files.Exists(PathManager.PersistentDataPath + "hill.bndl"));
        Assert.Single(content.Web.Requests);
    }

    /// <summary>Compares the server's optional file list with the local files.</summary>
    void OfferOptional(string line)
    {
        LoadResPolicy.SetPolicy(5);
        LoadResPolicy.InitAllPairs();
        var offered = new FileInfoDicPair(EPairType.FromServer);
        offered.ReadFile($"1\ncode\n[op]\n{line}");
        LoadResPolicy.SaveOptionalList(offered.GetOpInfoDic);
        // The helper doesn't await the analysis, so it must have completed by the time the call
        // returns.
        Assert.True(LoadResPolicy.AnalyseOptionalList().IsCompletedSuccessfully);
        LoadResPolicy.OnLoadOptionalRes();
    }

    [Fact]
    public void Bundle_may_start_after_a_skipped_prefix()
    {
        AES.NeedAES = true;
        AES.EncodeCode = EncodeCodeType.AllRes;
        // Sixteen zero bytes precede the bundle, so its own data starts at offset 16.
        content.Package.Put("assets/res/a.bndl", [.. new byte[16], .. ContentStage.Bundle("a.bndl", ("a", "data", []))]);
        Loads.LoadAssetBundleRes("a.bndl", Note);
        Stage.Step();
        Assert.Equal(["a.bndl: Vorn.Engine.Bundle"], loaded);
    }

    [Fact]
    public void Downloaded_image_is_stored_only_under_the_requested_name()
    {
        var image = Stage.App.Images.EncodePng(new Texture2D(3, 2));
        content.Web.Respond("https://a/p.png", image);
        content.Web.Respond("https://a/gone.png", "", HttpStatusCode.NotFound);
        Loads.LoadTextureFileAsset("https://a/p.png", Note, "ads/p.png");
        // This name leads out of the download folder. The image must not be stored under it, and
        // the null callback must be accepted.
        Loads.LoadTextureFileAsset("https://a/p.png", null, "../../p.png");
        Loads.LoadTextureFileAsset("https://a/gone.png", Note);
        Stage.Step(frames: 4);
        Assert.Equal(["https://a/gone.png: none", "https://a/p.png: Vorn.Engine.Texture2D"], loaded.Order());
        Assert.Equal(["res/ads/p.png"], content.Downloads.List(""));
    }

    const string Unsigned = "Script 'lua/ui/main' is skipped: it doesn't match the publisher's signed list.";

    /// <summary>
    /// The downloaded script is not on the signed list. Policy 4 takes the installed one directly,
    /// 5 rejects the download and falls back to the installed one, 6 rejects it and has no
    /// fallback, and 7 returns null without an error.
    /// </summary>
    [Theory]
    [InlineData(4, "installed", "")]
    [InlineData(5, "installed", Unsigned)]
    [InlineData(6, null, $"{Unsigned}lua 文件：lua/ui/main读取不到")]
    [InlineData(7, null, "")]
    public void Scripts_load_synchronously_from_the_location_set_by_the_policy(int policy, string? expected, string error)
    {
        Md5.NeedMD5 = true;
        AES.NeedAES = true;
        LoadResPolicy.SetPolicy(policy);
        const string name = "lua/ui/0997bd443470004ed1dcc28cd2ecabf9";
        content.Package.Put($"assets/Resources/{name}", Encrypt("installed"));
        content.Downloads.Put($"res/{name}.txt", Encrypt("downloaded"));
        LoadResPolicy.InitAllPairs();
        // Both lists name the script, so the policy rather than a missing entry decides where it
        // is read.
        foreach (var location in new[] { EPairType.Persistent, EPairType.InPackage })
        {
            LoadResPolicy.ReadPairFileData(location, $"1\ncode\n{name}.txt 0 1");
        }
        var source = Loads.LoadLuaSyn("lua/ui/main");
        Assert.Equal(expected, source == null ? null : Encoding.UTF8.GetString(source));
        Assert.Equal(error, string.Join("", Stage.Errors));
    }

    /// <summary>
    /// The fixed key and initialization vector must match those with which the loader decrypts, or
    /// the tests would get null instead of their text.
    /// </summary>
    static byte[] Encrypt(string text)
    {
        using var aes = Aes.Create();
        aes.Key = "qzmvtrplwkxnhgsy"u8.ToArray();
        return aes.EncryptCbc(Encoding.UTF8.GetBytes(text), Convert.FromHexString("e3b8c1d94a6f0257e3b8c1d94a6f0257"));
    }
}
