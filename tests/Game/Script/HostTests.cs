/*
 * Checks the calls the game makes to its host shell, the results it reads back and the events the
 * host sends. FakeShell answers from `Results` and logs in `Calls`, so a test plays another
 * platform or answer by changing an entry. The shell is handed to the stage when that is built,
 * and the tests keep the same object so that they can also play host events through Report. They
 * then step the stage before checking what the events did.
 */
using Vorn.Core;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class HostTests : IDisposable
{
    readonly FakeShell shell = new()
    {
        Results =
        {
            ["getPlatformId"] = "9187", ["getChannelId"] = "101", ["getPackageName"] = "com.test", ["getUsingAPIAddress"] = "",
            ["getVersionCode"] = 57, ["GetScreenAdapationInfo"] = null, ["GetDcSdkConfig"] = "config",
            ["GetMemory"] = """{"maxMemory":2048,"totalMemory":512.5,"freeMemory":"?"}""",
        },
    };

    readonly GameStage stage;

    public HostTests() => stage = new GameStage(setup => setup with { Shell = shell });

    public void Dispose() => stage.Dispose();

    /// <summary>The calls made to the host, excluding identity queries.</summary>
    string CallsOf(string platform, Action use)
    {
        // The platform is changed after the stage was built, which works only while the game asks
        // the host for it again. Those queries are filtered out below, because their number does
        // not matter to the tests.
        shell.Results["getPlatformId"] = platform;
        shell.Calls.Clear();
        use();
        return string.Join(" ", shell.Calls.Where(call => call != "getPlatformId()"));
    }

    /// <summary>
    /// Each row gives a platform, the exact calls expected in order, and the configuration
    /// returned. Only 4682 yields "config"; elsewhere DcSdkConfig returns an empty string without
    /// calling the host.
    /// </summary>
    [Theory]
    [InlineData("9187", "CheckUpdateStart() GameServerSelect(s1)", "")]
    [InlineData("4682", "CheckUpdateStart() GameServerSelect(s1) OpenRedPack() GetDcSdkConfig()", "config")]
    [InlineData("42", "GameServerSelect(s1) OpenUI(shop, 2, ) GameResLoadingError(lost)"
        + " TranslationLanguage({text:'it\\'s \\\\o/',oldLang:'',newLang:'en'}) GetMemory()", "")]
    [InlineData("52", "GameServerSelect(s1) OpenUI(shop, 2, ) GameResLoadingError(lost) GetMemory()", "")]
    [InlineData("7", "GetMemory()", "")]
    public void Publisher_features_are_called_only_on_their_platforms(string platform, string calls, string config)
    {
        var result = "";
        Assert.Equal(calls, CallsOf(platform, () =>
        {
            NativeInterfaceHelp.CheckUpdateStart();
            NativeInterfaceHelp.GameServerSelect("s1");
            NativeInterfaceHelp.OpenUI("shop", 2, "");
            NativeInterfaceHelp.GameResLoading("lost");
            NativeInterfaceHelp.OpenRedPack();
            result = NativeInterfaceHelp.DcSdkConfig();
            // The text is placed in a single-quoted string, so the quote and the backslash must
            // each gain a backslash: it's \o/ is sent as it\'s \\o/.
            NativeInterfaceHelp.GetTranslateStr("it's \\o/", "en");
            // Empty text makes no call, which is why the expected list for 42 holds a single
            // TranslationLanguage.
            NativeInterfaceHelp.GetTranslateStr("", "en");
            // On platforms without this call the result is null, and the return leaves only the
            // lambda; the assertions on the calls and on `result` still run.
            if (NativeInterfaceHelp.GetMemory() is not { } memory) return;
            Assert.Equal((2048, 512.5f, 0), (memory.maxMemory, memory.totalMemory, memory.freeMemory));
        }));
        Assert.Equal(config, result);
    }

    [Fact]
    public void Channel_and_back_end_URL_come_from_the_first_source_that_has_them()
    {
        // The sources are tried in order: the value from SetChannel, then ChannelId, and the
        // host's 101 when neither is set. Setting an empty channel removes the first, so 202 shows
        // through.
        Assert.Equal("101", NativeInterfaceHelp.GetChannel());
        NativeInterfaceHelp.ChannelId = "202";
        NativeInterfaceHelp.SetChannel("7");
        Assert.Equal("7", NativeInterfaceHelp.GetChannel());
        NativeInterfaceHelp.SetChannel("");
        Assert.Equal("202", NativeInterfaceHelp.GetChannel());

        // An empty result is not cached: the host may return a value later.
        var own = NativeInterfaceHelp.GetUsingAPIAddress();
        shell.Results["getUsingAPIAddress"] = "api.test";
        Assert.Equal("api.test", NativeInterfaceHelp.GetUsingAPIAddress());
        shell.Results["getUsingAPIAddress"] = "other.test";
        // The first non-empty answer is kept, so the host's later change to other.test has no
        // effect.
        Assert.Equal("api.test", NativeInterfaceHelp.GetUsingAPIAddress());
        Assert.NotEqual("api.test", own);

        // The host's number becomes the first of three parts, and a host without the call counts
        // as version 0.
        Assert.Equal("57.0.0", NativeInterfaceHelp.GetVersionCode());
        shell.Results.Remove("getVersionCode");
        Assert.Equal("0.0.0", NativeInterfaceHelp.GetVersionCode());
    }

    /// <summary>
    /// The two rows sit on either side of the limit: a package of version 40 is the first that may
    /// call openDownload.
    /// </summary>
    [Theory]
    [InlineData(39, "")]
    [InlineData(40, "openDownload()")]
    public void Host_downloads_require_a_package_that_supports_them(int version, string calls)
    {
        Config.pkgVersionCode = version;
        Assert.Equal(calls, CallsOf("9187", NativeInterfaceHelp.OpenLBDownload));
    }

    [Fact]
    public void Only_web_URLs_are_opened()
    {
        var device = (FakeDevice)stage.App.Device;
        foreach (var url in new[] { "https://vorn.test/news", "file:///bin/sh", "calc.exe", "" })
            NativeInterfaceHelp.OpenUrl(url);
        // The praise page goes through the same device, so its address appears in the same list,
        // with the query string intact.
        StaticModuleFunc.OpenPraiseUrl("https://vorn.test/praise?from=1");
        Assert.Equal(
            ["https://vorn.test/news", "https://vorn.test/praise?from=1"], device.OpenedUrls.Select(page => page.OriginalString));
        // One error for each refused address: the file path, the bare program name and the empty
        // string.
        Assert.Equal(3, stage.Errors.Count());
    }

    [Fact]
    public void Host_events_are_posted_and_update_the_ready_and_account_state()
    {
        stage.Boot();
        var heard = new List<string>();
        // GetDeviceModelInfo serves as a probe: it is recorded with each event and shows the ready
        // and account state at the moment of posting.
        NotificationManager.Instance.AddMessage(ENotificationInfo.CallFromNative, (_, content) =>
            heard.Add($"{content} {Consult.GetDeviceModelInfo()}"));
        // The data may be an object, a number, an array or absent; none of these may stop an event
        // from being posted.
        string[] events =
        [
            """{"msgName":"INIT_CALLBACK","data":{"partner_id":"303","game_id":7}}""",
            """{"msgName":"CODE_OBB_PROGRESS","data":12}""",
            """{"msgName":"LOGOUT_CALLBACK"}""",
            """{"msgName":"LOGIN_CALLBACK"}""",
            """{"msgName":"ANY","data":["x"]}""",
        ];
        foreach (var content in events) shell.Report(content);
        foreach (var content in new[] { "", "null", "[1]", "{\"msgName\":" }) shell.Report(content);
        // Traced: the model is empty before INIT_CALLBACK and "Test" after it. LOGOUT_CALLBACK is
        // still posted with "Test", and its effect shows at the next event, LOGIN_CALLBACK, which
        // in turn restores the model for the last one.
        stage.Step();
        // Each event is posted before it is handled.
        Assert.Equal([$"{events[0]} ", $"{events[1]} Test", $"{events[2]} Test", $"{events[3]} ", $"{events[4]} Test"], heard);
        Assert.Equal("303", NativeInterfaceHelp.GetChannel());
        // The empty text, the null, the array and the cut-off object each log one error and are
        // not posted.
        Assert.Equal(4, stage.Errors.Count(line => line.StartsWith("Malformed host event")));
    }

    [Fact]
    public void The_host_measures_the_notch_unless_its_height_is_known()
    {
        stage.Boot();
        var posted = false;
        NotificationManager.Instance.AddMessage(ENotificationInfo.CallFromNative, (_, _) => posted = true);
        // A height of 0 leaves the value open, 64 is accepted, and the later 90 is ignored because
        // a height is already known.
        foreach (var (height, expected) in new[] { (0, 0), (64, 64), (90, 64) })
        {
            // Keep the space between the last two braces: in a string that starts with $$, two
            // adjacent braces would be read as the end of an interpolation.
            shell.Report($$"""{"msgName":"SCREEN_ADAPATION","data":{"height":{{height}}, "width":720} }""");
            stage.Step();
            Assert.Equal(expected, Config.bannerHeight);
        }
        // This event is consumed internally and must not reach the listeners of CallFromNative.
        Assert.False(posted);
    }

    [Fact]
    public void Storage_keys_include_the_account_or_role()
    {
        var attribution = AttributionManager.Instance;
        // Nobody has logged in, so the role part is 0 and the account part is a default name after
        // the package name. SetPlatformInfo then replaces that default.
        Assert.Equal("dbid_0_key_pack", attribution.GetRoleRelatedKey("pack"));
        Assert.Equal("platform_com.testdefault_platform_uid_key_pack", attribution.GetAccountRelatedKey("pack"));
        SDKManager.Instance.SetPlatformInfo("u1");
        Assert.Equal("com.testu1", SDKManager.Instance.GetPlatformUniqueSign());
    }
}
