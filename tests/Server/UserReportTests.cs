namespace Vorn.Server.Tests;

public sealed class UserReportTests
{
    static readonly byte[] picture = [0xFF, 0xD8, 0xFF, 0xE0, 1, 2, 3];

    [Fact]
    public async Task Reports_are_stored_with_their_images_until_the_quota_is_reached()
    {
        await using var world = await TestServer.Start(settings => settings with { ReportQuota = 400 });
        async Task<string> Send(string method, string content, params byte[][] pictures)
        {
            var answer = await world.Web.Post(method, ["content", content, "title", "a=b&c", "account", "Mira"], pictures);
            return answer.TryGetProperty("info", out var info) ? info.GetString()! : "kept";
        }

        Assert.Equal("kept", await Send("User.uploadQuestion", "为什么？", picture, picture));
        Assert.Equal("empty", await Send("User.uploadQuestion", ""));
        Assert.Equal("wrong_picture", await Send("User.uploadQuestion", "why", [1, 2, 3]));
        Assert.Equal("full", await Send("User.uploadQuestion", new string('x', 400)));
        // The title is exempt from the signature only for User.uploadQuestion.
        Assert.Equal("wrong_sign", await Send("BugLog.index", "why"));

        var kept = Assert.Single(Directory.GetDirectories(Path.Combine(world.Folder, "letters")));
        Assert.Equal(
            ["letter.json", "picture-0.jpg", "picture-1.jpg"], Directory.GetFiles(kept).Select(Path.GetFileName).Order());
        var end = TestContext.Current.CancellationToken;
        Assert.Contains("为什么？", await File.ReadAllTextAsync(Path.Combine(kept, "letter.json"), end));
        Assert.Equal(picture, await File.ReadAllBytesAsync(Path.Combine(kept, "picture-1.jpg"), end));
    }

    [Fact]
    public async Task Phone_number_is_verified_by_its_code()
    {
        await using var world = await TestServer.Start();
        async Task<string> Ask(string method, string phone, string code = "")
        {
            var answer = await world.Web.Post(method, "phone", phone, "code", code);
            return answer.TryGetProperty("info", out var info) ? info.GetString()! : "yes";
        }

        Assert.Equal("wrong_phone", await Ask("User.get_code", "../12345"));
        Assert.Equal("yes", await Ask("User.get_code", "13800138000"));
        Assert.Equal("sent_already", await Ask("User.get_code", "13800138000"));
        var sent = await File.ReadAllTextAsync(
            Path.Combine(world.Folder, "sent-code.txt"), TestContext.Current.CancellationToken);
        var code = sent.Split(' ', '\n')[1];
        Assert.Equal("no_code", await Ask("User.validate_code", "13800138001", code));
        Assert.Equal("wrong_code", await Ask("User.validate_code", "13800138000", "x"));
        Assert.Equal("yes", await Ask("User.validate_code", "13800138000", code));
        Assert.Equal("no_code", await Ask("User.validate_code", "13800138000", code));

        await Ask("User.get_code", "13800138000");
        for (var guess = 0; guess < 5; guess++) Assert.Equal("wrong_code", await Ask("User.validate_code", "13800138000", "x"));
        Assert.Equal("too_many_guesses", await Ask("User.validate_code", "13800138000", "x"));
        world.Clock.Ahead = TimeSpan.FromMinutes(6);
        Assert.Equal("no_code", await Ask("User.validate_code", "13800138000", "x"));
    }
}
