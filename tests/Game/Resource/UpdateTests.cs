/*
 * Checks the update from the package's file list to the final check of the required files,
 * including retries, prompts, outages and cancellation. Install and Offer place the lists of the
 * package and the servers, and Run starts the update on its first call and then advances the stage
 * and the update frame by frame. The update reports through tips; a tip with a Confirm delegate is
 * a prompt, and invoking it lets the update go on. Later tests examine single steps, such as
 * adopting unpacked files, reading the code line and downloading optional files.
 */
using System.Net;
using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Game.Tests;

/// <summary>The hot update flow against fake servers. The tests in tests/Update use real servers.</summary>
public sealed class UpdateTests : IDisposable
{
    const string Code = "000000000000";
    const string BackEnd = "https://api.invalid", Server = "https://cdn.invalid/1.0.1";
    const string OptionalList = $"{Server}/optional/res/opinfo.txt", Required = $"{Server}/hot/res/info.txt";

    readonly ContentStage content = new();
    readonly List<(Tip Tip, BaseDelegate? Confirm)> tips = [];
    /// <summary>
    /// While this is null, the next Run starts a new update; otherwise Run continues the present
    /// one.
    /// </summary>
    ResServerUpdate? update;
    bool done;

    /// <summary>Covers every step, from reading the package's lists to the final check.</summary>
    public static MatrixTheoryData<int, bool> FramesOfAnUpdate => new(Enumerable.Range(1, 12), [true, false]);

    GameStage Stage => content.Stage;

    public void Dispose() => content.Dispose();

    /// <summary>
    /// A list starts with a version line and a code line, and file entries would follow. The
    /// default list names no files.
    /// </summary>
    void Install(string list = $"1.0.0\n{Code}\n") => content.Package.Put("assets/res/info.txt", Encoding.UTF8.GetBytes(list));

    /// <summary>
    /// Calling this again replaces the earlier responses, which is how tests repair a server. In
    /// changes, lines before a "-" line add files and lines after it delete them.
    /// </summary>
    void Offer(string changes, string required, string late = "")
    {
        // The line breaks are written as JSON escapes, since a raw line break inside a JSON string
        // would be invalid.
        var data = $"1.0.1\\r\\n{Code}\\r\\n{changes.Replace("\n", "\\r\\n")}";
        content.Web.Respond(
            BackEnd, $$"""{"state":"success","url":"https://cdn.invalid","opurl":"{{OptionalList}}","data":"{{data}}"}""");
        content.Web.Respond(OptionalList, $"1.0.1\n{Code}\n[op]\n{late}");
        content.Web.Respond(Required, $"1.0.1\n{Code}\n{required}");
    }

    void Run(int frames = 60, double seconds = 1 / 60.0)
    {
        if (update == null)
        {
            update = new ResServerUpdate((tip, confirm) => tips.Add((tip, confirm)));
            update.StartCheck(() => done = true);
        }
        for (var i = 0; i < frames; i++)
        {
            // The stage steps first, so the update sees the responses of the same frame. The
            // default of 60 frames at 1/60 second makes one second.
            Stage.Step(seconds);
            update.Update();
        }
    }

    /// <summary>The prompts shown to the player, without consecutive duplicates.</summary>
    string Prompts() => string.Join(" ", tips.Where(tip => tip.Confirm != null).Select(tip => tip.Tip));

    /// <summary>
    /// A line without the marker splits into one part and is skipped; otherwise the text after the
    /// marker is the reported code.
    /// </summary>
    string Reports() => string.Join(" ", Stage.Lines.Select(line => line.Text.Split("StartSendPointInfo:"))
        .Where(parts => parts.Length == 2).Select(parts => parts[1]));

    int Count(string address) => content.Web.Requests.Count(request => request.Address == address);

    [Fact]
    public void A_package_without_lists_needs_no_update()
    {
        Run(frames: 5);
        Assert.True(done);
        Assert.Empty(content.Web.Requests);
        // Encryption and hashed names are switched on even though no code line was read.
        Assert.Equal((true, true, EncodeCodeType.LuaExcel), (AES.NeedAES, Md5.NeedMD5, AES.EncodeCode));
        Assert.False(LevelManager.Instance.IsCheckingRes);
    }

    [Fact]
    public void Corrupt_package_list_does_not_discard_downloads()
    {
        // A version without a code line makes the list corrupt.
        Install("1.0.0");
        content.Downloads.Put("res/hotInfo.txt", "kept"u8.ToArray());
        Run(frames: 5);
        Assert.Equal((false, "LoadHotInfoFail"), (done, Prompts()));
        Assert.Equal("kept"u8, content.Downloads.Open("res/hotInfo.txt") is MemoryStream kept ? kept.ToArray() : []);
        // Confirming reads the package's list again, so the list is repaired before the
        // confirmation.
        Install();
        Offer("", "");
        tips[^1].Confirm!();
        Run();
        Assert.True(done);
    }

    [Fact]
    public void Update_adds_and_deletes_files_and_downloads_other_missing_listed_files()
    {
        Install();
        content.Downloads.Put("res/hotInfo.txt", Encoding.UTF8.GetBytes($"1.0.0|1.0.0\n{Code}\nold 1 1\nkept 1 1\n[op]\n"));
        foreach (var name in new[] { "old", "kept" }) content.Downloads.Put($"res/{name}", []);
        // "forgotten" is missing from the changes but is on the required list, so it is found and
        // fetched by the final check.
        Offer("new 1 1500\n-\nold 1 1", "kept 1 1\nnew 1 1\nforgotten 1 1");
        foreach (var name in new[] { "new", "forgotten" }) content.Web.Respond($"{Server}/hot/res/{name}", name);
        Run();
        Assert.True(done);
        Assert.Equal(
            ["forgotten", "hotInfo.txt", "info.txt", "kept", "new", "opinfo.txt"],
            content.Downloads.List("res").Select(name => name["res/".Length..]));
        Assert.Equal("1.0.1", new InfoContainer(EInfoContainerType.Base).Version);
        Assert.Equal("", Prompts());
    }

    [Fact]
    public void Names_in_change_lines_are_normalized()
    {
        Install();
        content.Downloads.Put("res/hotInfo.txt", Encoding.UTF8.GetBytes($"1.0.0|1.0.0\n{Code}\n[op]\nlate/song 1 1\n"));
        foreach (var name in new[] { "late/song", "signed.txt" }) content.Downloads.Put($"res/{name}", []);
        // The slashes are normalized before the names are compared. The signed list survives its
        // deletion line, while late/song is deleted although the line spells it with extra
        // slashes.
        Offer("-\n/signed.txt 1 1\n/late//song 1 1", "");
        Run();
        Assert.True(done && content.Downloads.Exists("res/signed.txt"));
        // The entry goes with the file, so that the file counts as missing.
        Assert.False(content.Downloads.Exists("res/late/song"));
        Assert.False(LoadResPolicy.IsResExist(EFileSources.PersistentPath, "late/song"));
    }

    [Fact]
    public void Version_request_is_tried_six_times_before_prompting_the_player()
    {
        Install();
        content.Web.Respond(BackEnd, """{"state":"failed"}""");
        Run();
        // A valid answer with the state "failed" is retried just like a lost one.
        Assert.Equal((6, "PhpFile"), (Count(BackEnd), Prompts()));
        tips[^1].Confirm!();
        Run();
        // After a confirmation a single failure is enough for the next prompt: 6 + 1 requests. The
        // repeated name stands for a second prompt.
        Assert.Equal((7, "PhpFile PhpFile"), (Count(BackEnd), Prompts()));
        content.Web.Respond(BackEnd, "no JSON");
        tips[^1].Confirm!();
        Run();
        // The server is repaired before the confirmation, so the request that follows it succeeds.
        Offer("", "");
        tips[^1].Confirm!();
        Run();
        Assert.True(done);
    }

    [Fact]
    public void List_is_tried_five_times_and_a_file_twice()
    {
        Install();
        Offer("new 1 1", "new 1 1");
        // The steps fail one after another, because a later step isn't reached until the earlier
        // ones succeed. Each repair therefore exposes the next failure.
        content.Web.Respond(OptionalList, "", HttpStatusCode.NotFound);
        Run();
        Assert.Equal((5, "LoadOpInfoFail"), (Count(OptionalList), Prompts()));
        Offer("new 1 1", "new 1 1");
        tips[^1].Confirm!();
        Run();
        // No response was set up for the file, so both of its tries fail.
        Assert.Equal((2, "LoadOpInfoFail LoadHotRepairFail"), (Count($"{Server}/hot/res/new"), Prompts()));
        content.Web.Respond($"{Server}/hot/res/new", "new");
        // The file can now be fetched, and the failure moves on to the required list.
        content.Web.Respond(Required, "", HttpStatusCode.NotFound);
        tips[^1].Confirm!();
        Run();
        Assert.Equal((5, "LoadOpInfoFail LoadHotRepairFail LoadHotInfoFail"), (Count(Required), Prompts()));
        Offer("", "new 1 1");
        tips[^1].Confirm!();
        Run();
        Assert.True(done);
    }

    /// <param name="step">The index of the request that the outage hits: version, optional list, file, required list.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Second_without_network_delays_the_update_but_does_not_prompt(int step)
    {
        Install();
        Offer("new 1 1", "new 1 1");
        content.Web.Respond($"{Server}/hot/res/new", "new");
        // With step 2, for example, the version and the optional list have been requested, so the
        // outage hits the file.
        Stage.StepUntil(() => content.Web.Requests.Count >= step, () => Run(frames: 1));
        // Requests now fail, but the device still reports a connection, so the update can't tell
        // that the network is gone.
        content.Web.IsOffline = true;
        Run(frames: 60);
        Assert.False(done);
        content.Web.IsOffline = false;
        // Four seconds must suffice for the retries, and a prompt on the way would fail the test.
        Run(frames: 240);
        Assert.Equal((true, ""), (done, Prompts()));
    }

    [Fact]
    public void List_request_times_out_after_fifteen_seconds()
    {
        Install();
        Offer("", "");
        content.Web.NeverRespond(OptionalList);
        // Five short frames are enough to reach the request for the optional list, which then
        // stays open.
        Run(frames: 5);
        // Fourteen seconds stay below the limit of fifteen.
        Run(frames: 14, seconds: 1);
        Assert.Equal("", Prompts());
        // About 44 seconds have then passed. Five timeouts of 15 seconds would take 75, so a
        // timeout leads to the prompt sooner than five tries would.
        Run(frames: 30, seconds: 1);
        Assert.Equal("LoadOpInfoFail", Prompts());
        Offer("", "");
        tips[^1].Confirm!();
        Run();
        Assert.True(done);
    }

    [Fact]
    public void Network_outage_is_reported_after_three_minutes_and_the_update_then_resumes()
    {
        Install();
        Offer("new 1 1", "new 1 1");
        // The open download keeps the update busy, so the outage falls into the middle of a step.
        content.Web.NeverRespond($"{Server}/hot/res/new");
        Run();
        var device = (FakeDevice)Stage.App.Device;
        device.Connection = NetworkKind.None;
        // 180 seconds are exactly three minutes and don't trigger the prompt yet; the next second
        // does.
        Run(frames: 180, seconds: 1);
        Assert.Equal("", Prompts());
        Run(frames: 1, seconds: 1);
        Assert.Equal("NoNetwork", Prompts());
        content.Web.Respond($"{Server}/hot/res/new", "new");
        device.Connection = NetworkKind.Local;
        tips[^1].Confirm!();
        Run();
        Assert.True(done);
    }

    [Fact]
    public void Download_that_failed_during_an_outage_is_repeated_once_the_network_is_back()
    {
        Install();
        Offer("new 1 1", "new 1 1");
        content.Web.Respond($"{Server}/hot/res/new", "new");
        // The version and the optional list have been requested, so the file is the next request
        // to fail.
        Stage.StepUntil(() => content.Web.Requests.Count >= 2, () => Run(frames: 1));
        content.Web.IsOffline = true;
        Run();
        var device = (FakeDevice)Stage.App.Device;
        device.Connection = NetworkKind.None;
        // The device now reports the loss as well. Thirty seconds stay well below the three
        // minutes after which a prompt would appear.
        Run(frames: 30, seconds: 1);
        content.Web.IsOffline = false;
        device.Connection = NetworkKind.Local;
        Run();
        Assert.Equal((true, ""), (done, Prompts()));
    }

    /// <param name="step">The index of the request that the outage hits: version, optional list, file.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Update_resumes_after_a_long_outage_and_downloads_nothing_twice(int step)
    {
        Install();
        Offer("new 1 1", "new 1 1");
        content.Web.Respond($"{Server}/hot/res/new", "new");
        Stage.StepUntil(() => content.Web.Requests.Count >= step, () => Run(frames: 1));
        var device = (FakeDevice)Stage.App.Device;
        content.Web.IsOffline = true;
        device.Connection = NetworkKind.None;
        // 200 seconds exceed the three minutes, so the prompt must be showing.
        Run(frames: 200, seconds: 1);
        Assert.Equal(Tip.NoNetwork, tips[^1].Tip);
        content.Web.IsOffline = false;
        device.Connection = NetworkKind.Local;
        // The update gets one frame to notice the network before the player confirms. The latest
        // tip may then be one without a Confirm delegate, hence the null check.
        Run(frames: 1);
        tips[^1].Confirm?.Invoke();
        Run();
        // Requests sent while offline are counted too, so 1 means that the download wasn't even
        // attempted during the outage.
        Assert.Equal((true, 1), (done, Count($"{Server}/hot/res/new")));
    }

    [Theory]
    [MemberData(nameof(FramesOfAnUpdate))]
    public void Destroyed_update_neither_continues_nor_prompts(int frames, bool fileExists)
    {
        Install();
        Offer("new 1 1", "new 1 1");
        // Without a response the file fails, so the cases also stop the update among its retries.
        if (fileExists) content.Web.Respond($"{Server}/hot/res/new", "new");
        Run(frames);
        update!.OnDestroy();
        var before = (done, tips.Count, Config.version, Reports());
        // Run keeps calling Update on the destroyed object, which must then change nothing.
        Run();
        Assert.Equal(before, (done, tips.Count, Config.version, Reports()));
    }

    [Fact]
    public void First_update_sends_no_request_when_disk_space_is_low()
    {
        Install();
        // 512 << 20 is 536,870,912 bytes, or 512 MiB; one byte less is too little.
        content.Downloads.FreeSpace = (512 << 20) - 1;
        Run();
        Assert.Empty(content.Web.Requests);
        Assert.Equal("203", Reports());

        // With a stored list this is no longer the first update, so the same low space doesn't
        // stop it.
        content.Downloads.Put("res/hotInfo.txt", Encoding.UTF8.GetBytes($"1.0.0|1.0.0\n{Code}\n[op]\n"));
        update = null;
        Run();
        Assert.NotEmpty(content.Web.Requests);
    }

    [Fact]
    public void A_new_package_drops_the_downloads_of_the_old_one()
    {
        Install();
        // The versions stored here are older than the package's 1.0.0, so the downloads belong to
        // an earlier package.
        content.Downloads.Put("res/hotInfo.txt", Encoding.UTF8.GetBytes($"0.9.5|0.9.0\n{Code}\nold 1 1\n[op]\n"));
        content.Downloads.Put("res/old", []);
        Run(frames: 5);
        Assert.False(content.Downloads.Exists("res/old"));
        // After deleting the files the app exits with the code that asks for a restart.
        Assert.Equal(App.RestartCode, Stage.App.ExitCode);
    }

    // The code line's fourth pair states whether the unpacked files are complete.
    [Theory]
    [InlineData("000000020000", "new same")]
    [InlineData("000000000000", "new old same")]
    public void Files_unpacked_by_the_host_are_adopted(string codeLine, string left)
    {
        LoadResPolicy.InitAllPairs();
        // The files contain their own paths, so their content later shows which folder they came
        // from.
        foreach (var name in new[] { "res/old", "res/same", "resHot/same", "resHot/new" })
        {
            content.Downloads.Put(name, Encoding.UTF8.GetBytes(name));
        }
        new PhpReqResDealer("", static () => { }, static _ => { }).CopyFilesFromTempRes(codeLine);
        // The fourth pair, 02, marks a complete set, so "old" is deleted; with 00 it stays. No
        // file remains in resHot in either case.
        Assert.Equal(left.Split(' ').Select(name => $"res/{name}"), content.Downloads.List(""));
        // Where both folders have a file, the unpacked one wins.
        Assert.Equal("resHot/same"u8, App.Current.Files.Read(PathManager.BaseInfoPath + "same")!);
    }

    // Character pairs select how files are stored; unknown pairs change nothing.
    [Theory]
    [InlineData("000000000000", EncodeCodeType.LuaExcel, 5, "00")]
    [InlineData("0000010100AB", EncodeCodeType.AllRes, 0, "AB")]
    [InlineData("0000990900AB", EncodeCodeType.None, 4, "AB")]
    [InlineData("00000000001", EncodeCodeType.LuaExcel, 5, "")]
    [InlineData("", EncodeCodeType.None, 4, "")]
    public void Code_line_selects_how_files_are_stored(string line, EncodeCodeType coverage, int policy, string key)
    {
        // The last pair becomes the key. Eleven characters leave it incomplete, so the key stays
        // empty while the earlier pairs still apply.
        CodeLine.Apply(line);
        // An empty line gives None and policy 4, and the unknown pairs 99 and 09 end with the same
        // values. Hashed names are on in each case.
        Assert.Equal(
            (coverage, coverage != EncodeCodeType.None, policy, key, true),
            (AES.EncodeCode, AES.NeedAES, LoadResPolicy.GetCurrentPolicyID, AES.NewVersionKey, Md5.NeedMD5));
    }

    /// <summary>
    /// A null response means that the server has none for the address. Success means that the
    /// client is outdated, with or without a store address; other states and unreadable answers let
    /// the update go on with DealRes.
    /// </summary>
    [Theory]
    [InlineData("""{"state":"failed"}""", Tip.DealRes, "", "204")]
    [InlineData("""{"state":"success","data":{"url":"https://store"}}""", Tip.ForceReaTip, "https://store", "")]
    [InlineData("""{"state":"success"}""", Tip.ForceReaTip, "", "")]
    [InlineData("""{"state":"busy","data":null}""", Tip.DealRes, "", "")]
    [InlineData("no JSON", Tip.DealRes, "", "")]
    [InlineData(null, Tip.ForcePhpFile, "", "201")]
    public void Back_end_decides_whether_the_client_is_outdated(string? response, Tip tip, string url, string report)
    {
        if (response != null) content.Web.Respond(BackEnd, response);
        var got = new List<(Tip, string)>();
        var request = ResUpdateCheck.Instance.RequestForceUpdateResInfo((kind, address) => got.Add((kind, address)));
        MainUpdate.Instance.Start(request);
        Stage.Step(frames: 5);
        Assert.Equal([(tip, url)], got);
        Assert.Equal(report, Reports());
        // Single also requires that the request is sent just once, since this check doesn't retry
        // within the five frames.
        var fields = content.Web.Requests.Single().Body.Split('&').Select(field => field.Split('=')[0]);
        Assert.Equal(["version", "partner_id", "platform", "method", "sign"], fields);
    }

    [Fact]
    public void Optional_files_are_downloaded_in_turn_and_recorded_promptly()
    {
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.SetPolicy(5);
        var list = new FileInfoDic();
        // Seven files of size 100 are shown as 0.70M in total, so each adds 0.10M to the progress.
        foreach (var name in "abcdefg") list.Add(new FileInfoData($"{name}", "1", 100, EResType.None));
        LoadResPolicy.SaveOptionalList(list);
        // "a" gets no response at first, so it fails while the other six succeed.
        foreach (var name in "bcdefg") content.Web.Respond($"{ContentStage.Server}{name}", $"{name}");
        LoadResPolicy.AnalyseOptionalList();
        LoadResPolicy.OnLoadOptionalRes();
        // While downloads are switched off, the prepared list must not cause a request.
        OpResLoadManager.Instance.SetOpResDownState(false);
        Step(3);
        Assert.Empty(content.Web.Requests);

        OpResLoadManager.Instance.SetOpResDownState(true);
        Step(12);
        // After a file fails, the task downloads its other files before retrying.
        Assert.Equal("abcdefg", string.Concat(content.Web.Requests.Select(request => request.Address[^1])));
        Assert.Equal("0.60M/0.70M", LoadResPolicy.GetOptionalProgress());
        content.Web.Respond($"{ContentStage.Server}a", "a");
        // The failed file is retried after a delay, so these frames last longer than the default
        // ones.
        Step(2, seconds: 1);
        Step(2, seconds: 30);
        Assert.Equal("0.70M/0.70M", LoadResPolicy.GetOptionalProgress());
        var kept = new InfoContainer(EInfoContainerType.Base).Content!;
        // The entries have to be in the stored list without a further call that saves them.
        Assert.All("abcdefg", name => Assert.Contains($"{name} 1 100\n", kept));

        void Step(int frames, double seconds = 1 / 60.0)
        {
            for (var i = 0; i < frames; i++)
            {
                // The stage completes web requests before the manager looks at them in the same
                // frame.
                Stage.Step(seconds);
                OpResLoadManager.Instance.Update();
            }
        }
    }
}
