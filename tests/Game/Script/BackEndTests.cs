using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Requests to the web back end, and how the game handles the responses.</summary>
public sealed class BackEndTests : IDisposable
{
    const string Key = "0123456789abcdefghijk", Api = "https://api.test";
    const string Phone = "[\"13800138000\",\"4711\",2,1700,x,\"Rival\",\"mira\",x,\"1.0\",\"8\"]";

    readonly FakeWeb web = new();
    readonly GameStage stage;
    readonly List<string> received = [];

    public BackEndTests()
    {
        var package = new MemoryFiles("/package");
        var deployment = $$"""{"ApiHost":"api.test","RequestKey":"{{Key}}"}""";
        package.Put("assets/Resources/deployment.json", Encoding.UTF8.GetBytes(deployment));
        stage = new GameStage(setup => setup with { Package = package, Network = () => web });
        web.Respond(Api, "ok");
        foreach (var id in Enum.GetValues<ENotificationInfo>().Distinct())
        {
            NotificationManager.Instance.AddMessage(id, (message, argument) => received.Add($"{message}:{argument}"));
        }
    }

    public void Dispose()
    {
        stage.Dispose();
        web.Dispose();
    }

    static string Sign(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text + Key)));

    /// <summary>The last form that was posted, as "name=value&amp;..." or as parts.</summary>
    string Posted()
    {
        var body = web.Requests[^1].Body;
        return body.StartsWith("--") ? body : WebUtility.UrlDecode(body);
    }

    /// <summary>Asserts the signature of the last posted form.</summary>
    /// <param name="fields">The signed fields, sorted by name.</param>
    void AssertSigned(params string[] fields)
    {
        var body = web.Requests[^1].Body;
        var form = body.StartsWith("--") ? "name=\"(\\w+)\"\\r\\n\\r\\n(.*?)\\r\\n" : "(\\w+)=([^&]*)";
        var values = Regex.Matches(body, form)
            .ToDictionary(field => field.Groups[1].Value, field => WebUtility.UrlDecode(field.Groups[2].Value));
        Assert.Equal(Sign(string.Join('&', fields.Select(field => field + values[field]))), values["sign"]);
    }

    [Theory]
    [InlineData("version=1&method=a&content=x", "methoda&version1", "version1&methoda&")]
    [InlineData("content=x&b=&a=1", "a1&b", "b&a1")]
    public void Script_request_signature_excludes_the_content(string fields, string sorted, string ordered)
    {
        var pairs = fields.Split('&', '=');
        var responses = new List<string>();
        PHPTool.PhpRequire(Api, pairs, responses.Add);
        Assert.Equal($"{fields}&sign={Sign(sorted)}", Posted());
        NativeInterfaceHelp.RequestURL(Api, pairs, responses.Add);
        Assert.Equal($"{fields}&sign={Sign(sorted)}", Posted());
        PHPTool.SendPhpReq("mine", Api, pairs);
        Assert.Equal($"{fields}&sign={Sign(ordered)}", Posted());
        NotificationManager.Instance.AddMessage(ENotificationInfo.PhpResponse, (_, response) =>
            responses.Add(response is PhpReturn got ? $"{got.reqSign} {got.phpAddress} {got.jsonText}" : ""));
        stage.Step(frames: 2);
        Assert.Equal(["ok", "ok", $"mine {Api} ok"], responses);
        Assert.Empty(stage.Errors);
    }

    [Fact]
    public void Failed_request_does_not_call_back_or_log_its_values()
    {
        web.Respond(Api, "", HttpStatusCode.InternalServerError);
        string[] secret = ["method", "User.login", "password", "sesame", "type"];
        var called = false;
        PHPTool.PhpRequire(Api, secret, _ => called = true);
        PHPTool.SendPhpReq("", Api, secret);
        NativeInterfaceHelp.RequestURL(Api, secret, _ => called = true);
        const string query = "https://me:sesame@api.test/?token=sesame";
        web.Respond(query, "", HttpStatusCode.InternalServerError);
        NativeInterfaceHelp.RequestGetURL(query, _ => called = true);
        // A request with a duplicate field name cannot be signed and is not sent.
        PHPTool.PhpRequire(Api, ["a", "1", "a", "2"], _ => called = true);
        stage.Step(frames: 2);
        Assert.False(called || received.Count > 0);
        Assert.Equal(4, web.Requests.Count);
        Assert.Contains("RequestURL:参数type错误", stage.Errors);
        Assert.Contains(stage.Errors, line =>
            line.StartsWith($"RequestURL:{Api}/?method=User.login&password&type 请求错误: HTTP 500"));
        Assert.DoesNotContain(stage.Lines, line => Regex.IsMatch(line.Text, "sesame|[0-9a-f]{32}"));
    }

    [Fact]
    public void Downloads_stay_in_their_folder_and_partial_ones_are_discarded()
    {
        var saved = new List<string>();
        void Save(string name)
        {
            PHPTool.PhpGetBytesAndSave(Api, name, (path, bytes) => saved.Add($"{path} {bytes.Data.Length}"));
            stage.Step(frames: 2);
        }
        foreach (var name in new[] { "pic/a.png", "../a.png", "a/../../b", "", "pic/" }) Save(name);
        web.Respond(Api, "no such thing", HttpStatusCode.NotFound);
        Save("b.png");
        Assert.Equal(["/persistent/res/pic/a.png 2"], saved);
        Assert.Equal(["/persistent/res/pic/a.png"], stage.App.Files.List("/persistent"));
        Assert.Equal(5, stage.Errors.Count());
    }

    [Theory]
    [InlineData("hotInfo.txt")]
    [InlineData("/Signed.txt")]
    [InlineData("signed.txt/a.png")]
    [InlineData("Assembly-Code.dll")]
    [InlineData("\\TABLE.bytes")]
    [InlineData("table.bytes/a.png")]
    [InlineData("lua")]
    [InlineData("late.bndl")]
    public void Downloads_cannot_replace_or_block_the_files_of_the_game(string name)
    {
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, "1\n0\ntable.bytes 1 1\n");
        LoadResPolicy.ReadPairFileData(EPairType.InPackage, "1\n0\nlua/main.txt 1 1\n");
        LoadResPolicy.SaveOptionalList(FileListText.Read("1\n0\n[op]\nlate.bndl 1 1\n").Optional);
        PHPTool.PhpGetBytesAndSave(Api, name, static (_, _) => { });
        stage.Step(frames: 2);
        Assert.Empty(stage.App.Files.List("/persistent"));
        Assert.Equal([$"Scripts can't save a file as '{name}'."], stage.Errors);
    }

    [Fact]
    public void Requests_neither_read_local_files_nor_post_in_the_clear()
    {
        var settings = PathManager.GetResourcesDownPath("deployment.json");
        var responses = new List<string>();
        NativeInterfaceHelp.RequestGetURL(settings, responses.Add);
        PHPTool.PhpGetBytesAndSave(settings, "a.txt", (path, _) => responses.Add(path));
        foreach (var url in new[] { "http://api.test", "http://127.0.0.1" })
        {
            web.Respond(url, url);
            PHPTool.PhpRequire(url, ["password", "sesame"], responses.Add);
            NativeInterfaceHelp.RequestURL(url, ["password", "sesame"], responses.Add);
            PHPTool.SendPhpReq("", url, ["password", "sesame"]);
        }
        stage.Step(frames: 2);
        Assert.Equal(["http://127.0.0.1", "http://127.0.0.1"], responses);
        Assert.Equal(Enumerable.Repeat("http://127.0.0.1", 3), web.Requests.Select(request => request.Address));
    }

    [Fact]
    public void The_back_end_decides_what_the_loading_views_show()
    {
        foreach (var screen in new[] { "1", "2", "3", "4" }) InfoCollectionManager.Instance.GetServerScreen(screen);
        AssertSigned("game_package", "method", "partner_id", "screening_id", "version");
        Assert.Null(NativeInterfaceHelp.GetCommunityData());
        stage.Step(frames: 2);
        Assert.Equal(["1401:ok", "1420:ok"], received);
        Assert.Equal("ok", NativeInterfaceHelp.GetCommunityData());
    }

    [Fact]
    public void Start_up_step_reports_the_duration_of_the_previous_step()
    {
        stage.Step(1.5);
        InfoCollectionManager.Instance.SendPointInfo("1");
        Assert.Contains("&stayTime=1.50&", Posted());
        stage.Step(0.25);
        InfoCollectionManager.Instance.SendPointInfo("2");
        Assert.Contains("&stayTime=0.25&", Posted());
        AssertSigned("gamePkg", "logTime", "method", "partnerId", "stayTime", "type", "uuid");
    }

    [Fact]
    public void Images_are_attached_to_one_upload_only()
    {
        var manager = InfoCollectionManager.Instance;
        manager.Init();
        void Pick(params string[] images)
        {
            foreach (var image in images) manager.getPhotoCallback(2, new ByteArray(Encoding.UTF8.GetBytes(image)));
        }
        string Upload(ENotificationInfo kind)
        {
            NotificationManager.Instance.PostMessage(kind, Phone);
            var form = Posted();
            stage.Step(frames: 2);
            return form;
        }
        string[] signed = ["account", "method", "partner_id", "plat_uid", "playerId", "server_id", "time", "type", "version_num"];

        Pick("first", "second");
        web.Respond(Api, "", HttpStatusCode.BadGateway);
        Upload(ENotificationInfo.UploadQuestion);
        web.Respond(Api, "ok");
        var question = Upload(ENotificationInfo.UploadQuestion);
        Assert.Matches("(?s)name=\"img_url\".*second", question);
        Assert.DoesNotContain("first", question);
        AssertSigned(signed);
        Upload(ENotificationInfo.UploadQuestion);
        AssertSigned(signed);
        Assert.DoesNotContain("img_url", Posted());

        UICompInstanceManager.Instance.RequestRes("guild_report_tab_view", null, needSelfCanvas: true);
        Pick("one", "two", "three");
        var report = Upload(ENotificationInfo.UpGuildReport);
        Assert.Matches("(?s)\"img_url\".*one.*\"img_url_1\".*two.*\"img_url_2\".*three", report);
        AssertSigned([.. signed[..7], "tiped_playerId", .. signed[7..]]);
        Assert.Contains("title=Rival&tiped_playerId=13800138000&", Upload(ENotificationInfo.UpGuildReport));
        Assert.Equal(["1024:ok", "1024:ok", "1404:ok", "1404:ok"], received.Where(line => line.EndsWith(":ok")));
    }

    [Fact]
    public void Phone_number_is_verified_by_a_code()
    {
        InfoCollectionManager.Instance.Init();
        NotificationManager.Instance.PostMessage(ENotificationInfo.SendPhoneCode, Phone);
        AssertSigned("game_pkg", "ip", "method", "partner_id", "phone", "role_id", "server_id", "uid", "version_num");
        NotificationManager.Instance.PostMessage(ENotificationInfo.ValidatePhoneCode, Phone);
        AssertSigned(
            "code", "game_id", "game_pkg", "method", "partner_id", "phone", "role_id", "server_id", "uid", "version_num");
        NotificationManager.Instance.PostMessage(ENotificationInfo.ValidatePhoneCode, "[1,2,3]");
        stage.Step(frames: 2);
        Assert.Equal(2, web.Requests.Count);
        Assert.Equal(["1406:ok", "1408:ok"], received.Where(line => line.EndsWith(":ok")));
        Assert.DoesNotContain(stage.Lines, line => line.Text.Contains("13800138000"));
    }

    [Fact]
    public void Errors_are_resent_until_the_report_succeeds()
    {
        web.Respond(Api, "", HttpStatusCode.BadGateway);
        Consult.SendToServer();
        Assert.Empty(web.Requests);
        Consult.AddNetString("first", "", 0);
        Consult.SendToServer();
        Assert.False(Consult.GotError);
        stage.Step(frames: 2);

        web.Respond(Api, "ok");
        Consult.AddNetString("second", "", 0);
        Consult.SendToServer();
        Assert.Matches("(?s)^allocated_Memery=\\d+&content=.*first.*second.*&cur_time=", Posted());
        AssertSigned(
            "allocated_Memery", "cur_time", "deviceID", "deviceMemery", "deviceModel", "ig_content",
            "isConnectToServer", "lastMapID", "method", "net_status", "pkgVersionName", "reservedMemery", "role_dbID", "role_pos",
            "run_time", "system", "version");
        // This error is logged while the report is in flight.
        Consult.AddNetString("third", "", 0);
        stage.Step(frames: 2);
        Consult.SendToServer();
        Assert.Matches("content=(?!.*first)(?s).*third", Posted());
        Assert.Equal(3, web.Requests.Count);
    }

    [Fact]
    public void Pending_errors_are_sent_before_exit()
    {
        stage.BootToLogin();
        stage.App.Log.Error("the last one");
        stage.Step();
        stage.App.Dispose();
        Assert.Contains("the last one", Posted());
    }
}
