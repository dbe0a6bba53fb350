/*
 * Checks two services of the web back end: user reports with images, and phone numbers confirmed
 * by a code. Each test starts a TestServer of its own and wraps WebClient.Post in a local function
 * that reduces the reply to one word, which is the server's info text or, where there is none, a
 * word for success. What the server stored is then read straight from its data folder.
 */
namespace Vorn.Server.Tests;

public sealed class UserReportTests
{
    static readonly byte[] image = [0xFF, 0xD8, 0xFF, 0xE0, 1, 2, 3];

    [Fact]
    public async Task Reports_are_stored_with_their_images_until_the_quota_is_reached()
    {
        // The quota has room for the first report with its two images but not for the short one
        // sent last.
        await using var server = await TestServer.Start(settings => settings with { ReportQuota = 30_000 });
        async Task<string> Send(string method, string content, params byte[][] images)
        {
            // The title contains = and &, so it arrives intact only if the form's encoding is
            // handled properly.
            var response = await server.Web.Post(method, ["content", content, "title", "a=b&c", "account", "Mira"], images);
            return response.TryGetProperty("info", out var info) ? info.GetString()! : "stored";
        }

        Assert.Equal("stored", await Send("User.uploadQuestion", "为什么？", image, image));
        Assert.Equal("empty", await Send("User.uploadQuestion", ""));
        // The three numbers make up one image of three bytes, not three images.
        Assert.Equal("wrong_image", await Send("User.uploadQuestion", "why", [1, 2, 3]));
        Assert.Equal("full", await Send("User.uploadQuestion", "Even a short report takes up two blocks of the disk."));
        // The title is exempt from the signature only for User.uploadQuestion.
        Assert.Equal("wrong_sign", await Send("BugLog.index", "why"));

        // Only the first report was accepted, so the refused ones must not leave a folder behind.
        var stored = Assert.Single(Directory.GetDirectories(Path.Combine(server.Folder, "reports")));
        // The server picks these names itself; WebClient sends "../../name" as the file name of
        // each image.
        Assert.Equal(
            ["image-0.jpg", "image-1.jpg", "report.json"], Directory.GetFiles(stored).Select(Path.GetFileName).Order());
        var cancellation = TestContext.Current.CancellationToken;
        // The text has to appear as it was typed, without escape sequences for the Chinese
        // characters.
        Assert.Contains("为什么？", await File.ReadAllTextAsync(Path.Combine(stored, "report.json"), cancellation));
        Assert.Equal(image, await File.ReadAllBytesAsync(Path.Combine(stored, "image-1.jpg"), cancellation));
    }

    [Fact]
    public async Task Phone_number_is_verified_by_its_code()
    {
        await using var server = await TestServer.Start();
        async Task<string> Post(string method, string phone, string code = "")
        {
            var response = await server.Web.Post(method, "phone", phone, "code", code);
            return response.TryGetProperty("info", out var info) ? info.GetString()! : "yes";
        }

        Assert.Equal("wrong_phone", await Post("User.get_code", "../12345"));
        Assert.Equal("yes", await Post("User.get_code", "13800138000"));
        Assert.Equal("sent_already", await Post("User.get_code", "13800138000"));
        var sent = await File.ReadAllTextAsync(
            Path.Combine(server.Folder, "sent-code.txt"), TestContext.Current.CancellationToken);
        // The code is the second word of the file.
        var code = sent.Split(' ', '\n')[1];
        Assert.Equal("no_code", await Post("User.validate_code", "13800138001", code));
        Assert.Equal("wrong_code", await Post("User.validate_code", "13800138000", "x"));
        Assert.Equal("yes", await Post("User.validate_code", "13800138000", code));
        // A code is used up by its first success, so the same one is unknown the second time.
        Assert.Equal("no_code", await Post("User.validate_code", "13800138000", code));

        await Post("User.get_code", "13800138000");
        // Five wrong guesses are answered as such and the sixth is cut off. The wrong guess made
        // against the earlier code does not count here.
        for (var guess = 0; guess < 5; guess++) Assert.Equal("wrong_code", await Post("User.validate_code", "13800138000", "x"));
        Assert.Equal("too_many_guesses", await Post("User.validate_code", "13800138000", "x"));
        // After six minutes the code has expired, and the answer changes from too many guesses to
        // no code at all.
        server.Clock.Ahead = TimeSpan.FromMinutes(6);
        Assert.Equal("no_code", await Post("User.validate_code", "13800138000", "x"));
    }
}
