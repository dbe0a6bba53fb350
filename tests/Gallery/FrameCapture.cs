using System.Globalization;
using Vorn.Engine;

namespace Vorn.Gallery;

/// <summary>Writes frames of a sheet side by side into one PNG file, to review art without watching a window.</summary>
/// <param name="Times">Seconds after the sheet was opened, ascending.</param>
sealed record FrameCapture(string File, IReadOnlyList<float> Times)
{
    public const string Option = "--capture", Usage = Option + " FILE.png [SECONDS ...]";

    public const float FrameSeconds = 1f / 30;

    // Textures and meshes are decoded on workers and uploaded over several frames.
    const float LoadingSeconds = 1;

    /// <summary>Returns null unless the arguments match <see cref="Usage"/>.</summary>
    public static FrameCapture? Parse(string[] arguments)
    {
        if (arguments is not [Option, var file, .. var words]) return null;
        var times = new List<float>();
        foreach (var word in words)
        {
            if (!float.TryParse(word, CultureInfo.InvariantCulture, out var time)) return null;
            times.Add(time);
        }
        return new FrameCapture(file, times.Count > 0 ? times : [LoadingSeconds]);
    }

    public void Run(App app)
    {
        var (width, height) = (app.Screen.Width, app.Screen.Height);
        var strip = new Texture2D(width * Times.Count, height);
        foreach (var (index, time) in Times.Index())
        {
            do app.Step();
            while (app.Clock.Time < time - (FrameSeconds / 2));
            var frame = app.RenderPipeline.ReadPixels(app.RenderPipeline.ScreenTarget).Pixels;
            for (var row = 0; row < height; row++)
            {
                Array.Copy(frame, row * width * 4, strip.Pixels, ((row * strip.Width) + (index * width)) * 4, width * 4);
            }
        }
        System.IO.File.WriteAllBytes(File, app.Images.EncodePng(strip));
    }
}
