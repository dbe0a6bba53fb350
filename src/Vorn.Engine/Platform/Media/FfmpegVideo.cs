using System.Globalization;

namespace Vorn.Engine.Platform.Media;

/// <summary>A video whose frames come from an ffmpeg process. Each seek starts a new process.</summary>
/// <param name="input">The ffmpeg arguments that name the file.</param>
/// <param name="temporaryFile">Deleted with the video.</param>
sealed class FfmpegVideo(string[] input, VideoInfo info, float frameRate, string? temporaryFile) : IVideo
{
    /// <summary>In seconds. A seek stays this far before the last frame, so that it always yields a frame.</summary>
    const float EndMargin = 0.001f;

    FramePipe? pipe;
    float start;

    public VideoInfo Info => info;

    public void Seek(float time)
    {
        pipe?.Dispose();
        start = Math.Max(Math.Min(time, info.Duration - (1 / frameRate) - EndMargin), 0);
        // The filters give the frames a constant rate and size, whatever the stream does later.
        var filters = string.Create(CultureInfo.InvariantCulture, $"fps={frameRate},scale={info.Width}:{info.Height},vflip");
        string[] arguments =
        [
            "-xerror", "-ss", start.ToString("f3", CultureInfo.InvariantCulture), .. input,
            "-map", "0:v:0", "-vf", filters, "-pix_fmt", "rgba", "-f", "rawvideo", "-",
        ];
        pipe = new FramePipe(arguments, info.Width * info.Height * 4);
    }

    public bool CopyFrame(float time, Span<byte> pixels) => pipe?.CopyLatest((int)((time - start) * frameRate), pixels) ?? false;

    public void Dispose()
    {
        pipe?.Dispose();
        if (temporaryFile != null) File.Delete(temporaryFile);
    }
}
