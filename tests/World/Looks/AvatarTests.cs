/*
 * Checks a player's portrait through the real settings page of one client. The test class is
 * itself the file dialog: the bytes to be picked go into a temporary file whose path the dialog
 * returns. The cache and preferences live outside the client, so a second client can be started on
 * what the first one left.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.World.Tests;

public sealed class AvatarTests : IFileDialogs, IDisposable
{
    readonly string file = Path.GetTempFileName();

    /// <summary>
    /// Null both when the photo is not shown and when its image has no texture, which is how a
    /// reset portrait reads.
    /// </summary>
    static int? PhotoWidth => Panels.Shows("player_card", "photo")
        ? Panels.Element("player_card", "photo")!.Object.Get<Image>()!.MainTexture?.Width
        : null;

    /// <summary>
    /// Answers at once with the same path, so the file must be written before the button is tapped.
    /// </summary>
    public Task<string?> PickImage() => Task.FromResult<string?>(file);

    public void Dispose() => File.Delete(file);

    [Fact]
    public void A_picked_image_becomes_the_portrait_and_outlives_a_restart_and_a_broken_one_is_refused()
    {
        using var stage = new WorldStage();
        var (cache, preferences) = (new MemoryFiles("/cache"), new MemoryFiles("/preferences"));
        var client = stage.Start(Platform);
        client.SignIn("Mira");
        var role = client.CreateRole("Mira");
        Enter();
        Pick(client.App.Images.EncodePng(new Texture2D(60, 40)), static () => PhotoWidth == 60);
        Assert.Empty(client.Errors);
        Pick([1, 2, 3], static () => UIRoot.Instance.Object.GetAll<Text>()
            .Exists(static text => text.Object.ActiveInHierarchy && text.Content == "That picture is too large or broken"));
        // The refused bytes must leave the earlier portrait, 60 pixels wide, in place.
        Assert.Equal(60, PhotoWidth);

        stage.Kill(client);
        client = stage.Start(Platform);
        client.SignIn("Mira", isNew: false);
        Enter();
        Assert.Equal(60, PhotoWidth);
        client.Tap("settings_view", "reset_photo");
        Assert.Null(PhotoWidth);
        Assert.Empty(client.Errors);

        // Called for each start: shell and device are new, while both stores are the captured
        // ones.
        AppSetup Platform() => new()
        {
            Cache = cache,
            Preferences = preferences,
            Shell = new DesktopShell(dialogs: this),
            Device = new FakeDevice(language: DeviceLanguage.English),
        };

        void Enter()
        {
            client.EnterWorld(role);
            LuaManager.Instance.DoString("require('pages/settings').open()");
            client.WaitForPanel("settings_view");
        }

        void Pick(byte[] image, Func<bool> isDone)
        {
            File.WriteAllBytes(file, image);
            client.Tap("settings_view", "pick_photo");
            stage.StepUntil(isDone);
        }
    }
}
