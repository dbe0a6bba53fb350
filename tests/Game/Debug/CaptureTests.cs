/*
 * Checks the tools that capture the screen: the recorder that reacts to level-ups, the blur, and
 * the blurred screenshot. Each test drives a fresh ActorStage frame by frame and then reads the
 * result from the stage's files, from pixels or from the world's root objects.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class CaptureTests : IDisposable
{
    readonly ActorStage stage = new();

    App App => stage.Game.App;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Recorder_saves_a_screenshot_per_level_and_its_notes_at_quit()
    {
        stage.AddPlayer();
        App.World.Create("recorder").Add<CaptureScreenWhenLevelUp>();
        TaskManager.Instance.ResetList([new() { taskID = 4, taskState = 1 }, new() { taskID = 5, taskState = 3 }]);
        stage.Step(frames: 3);
        // The list is emptied before the first level-up, yet the first note still has tasks 4 and
        // 5. The recorder therefore has to pick tasks up during the three frames above; the second
        // note is empty.
        TaskManager.Instance.ResetList([]);
        NotificationManager.Instance.PostCommand(NoticeCommand.PlayerLevelUp);
        stage.Step(frames: 2);
        NotificationManager.Instance.PostCommand(NoticeCommand.PlayerLevelUp);
        // The app has to quit before the notes are read, because they are expected at that point.
        App.Dispose();

        var folder = $"{App.Files.PersistentPath}/{App.Clock.LocalNow:yyyy_MM_dd}_00_00_00";
        Assert.True(App.Files.Exists($"{folder}/1.png"));
        Assert.Equal(
            "等级_1:\n\t可接的任务: 4\n\t进行中的任务: 5\n\t已完成的任务: 5\n等级_1:\n\t可接的任务:\n\t进行中的任务:\n\t已完成的任务:\n",
            App.Files.ReadText($"{folder}/任务开启记录.txt"));
        Assert.EndsWith("    相对时间(0.00分)\n", App.Files.ReadText($"{folder}/耗时记录.txt"));
    }

    [Fact]
    public void Blur_averages_the_pixels_as_they_were_before()
    {
        var texture = new Texture2D(3, 3);
        texture.Pixels[0] = 180;

        var pixels = CaptureCamManager.Instance.BlurPixels(texture, 2).Pixels.Chunk(4).ToList();

        // The expected values fit a window from two pixels before to one after on each axis, cut
        // at the edges: 180/4 = 45 in the first corner, 180/6 = 30 along the first row and column,
        // 180/9 = 20 elsewhere. A pass that read its own output would find 45 instead of 180 and
        // give 7 for the second pixel.
        Assert.Equal([45, 30, 30, 30, 20, 20, 30, 20, 20], pixels.Select(static pixel => (int)pixel[0]));
        Assert.All(pixels, static pixel => Assert.Equal(255, pixel[3]));
    }

    [Fact]
    public void Blurred_screenshot_is_a_third_of_the_screen_and_leaves_no_camera()
    {
        stage.AddCamera();
        var screenshot = CaptureCamManager.Instance.GetScreenTexture()!;
        // The temporary camera is only expected to be gone after a frame has passed.
        stage.Step();

        Assert.Equal((App.Screen.Width / 3, App.Screen.Height / 3), (screenshot.Width, screenshot.Height));
        Assert.DoesNotContain(App.World.Roots, static root => root.Object.Name == "CamCapture");
    }
}
