using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A development panel: plays the video "game" on its own object, controlled by three buttons in "Canvas".</summary>
public sealed class TestVideo : Component
{
    (string Name, Action Click)[] buttons = [];

    protected override void OnFirstFrame()
    {
        var video = VideoManager.CreateInstance(Object)!;
        buttons = [("btnSkip", video.StopVideo), ("btnPlay", () => video.PlayVideo("game")), ("btnStop", video.PauseVideo)];
    }

    // The buttons are plain rectangles, because the panel must work in a scene without the game's touch system.
    protected override void OnUpdate()
    {
        if (!App.Input.MouseUp || App.World.Find("Canvas") is not { } canvas) return;
        foreach (var (name, click) in buttons)
        {
            if (canvas.Transform.Find(name)?.Rect?.WorldArea.Contains(App.Input.MousePosition) == true) click();
        }
    }
}
