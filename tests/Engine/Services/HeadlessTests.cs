/*
 * Checks what a Stage offers by default, and the FakeWeb and ScriptedRandom that a test can put in
 * through the change function. Web requests make progress while the stage steps, so a test starts
 * them, steps and then looks at Done.
 */
using System.Net;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class HeadlessTests
{
    [Fact]
    public void Default_setup_has_no_access_to_the_outside_world()
    {
        using var stage = new Stage();
        var request = stage.App.Web.Get("http://localhost/");
        stage.Step();
        Assert.True(request.Done && request.Error.Length > 0);
        Assert.Empty(stage.App.Files.List(stage.App.Files.PersistentPath));
        stage.App.Files.Write(stage.App.Files.PersistentPath + "/res/a", "x"u8);
        // The write succeeded through Files, yet no such folder exists on the real disk.
        Assert.False(Directory.Exists(stage.App.Files.PersistentPath));
        Assert.True(stage.App.Device.OpenUrl("https://example.org"));
    }

    [Fact]
    public void Fake_web_responds_on_the_next_frame()
    {
        var web = new FakeWeb();
        web.Respond("https://host/api", """{"state":"success"}""");
        web.Respond("https://host/gone", "", HttpStatusCode.NotFound);
        web.NeverRespond("https://host/slow");
        using var stage = new Stage(change: setup => setup with { Network = () => web });
        var good = stage.App.Web.Post("https://host/api", new WebForm { { "method", "a" } }, timeOut: 25);
        var bad = stage.App.Web.Get("https://host/gone");
        var slow = stage.App.Web.Get("https://host/slow", timeOut: 25);
        // Even a prepared response must wait for a step, so code under test cannot rely on an
        // immediate answer.
        Assert.False(good.Done || bad.Done);
        stage.Step();
        Assert.Equal((true, "", """{"state":"success"}"""), (good.Done, good.Error, good.Text));
        Assert.True(bad.Done && bad.Error.Contains("404") && !slow.Done);
        Assert.Equal(("https://host/api", "method=a"), web.Requests[0]);
        // This step is long enough to use up the timeOut of 25, which ends the request that gets
        // no response.
        stage.Step(25);
        Assert.True(slow.Done);
    }

    [Fact]
    public void Random_numbers_can_be_scripted()
    {
        // Values are handed out in order and checked against the range asked for: 3 fits Next(5)
        // and 9 fits Next(5, 10), but 10 lies outside Next(10), whose upper limit is exclusive.
        using var stage = new Stage(change: setup => setup with { Random = new ScriptedRandom(3, 9, 10) });
        Assert.Equal((3, 9), (stage.App.Random.Next(5), stage.App.Random.Next(5, 10)));
        Assert.Throws<InvalidOperationException>(() => stage.App.Random.Next(10));
        Assert.Throws<InvalidOperationException>(() => stage.App.Random.Next(10));
    }
}
