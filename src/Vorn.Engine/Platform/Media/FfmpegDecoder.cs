using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;

namespace Vorn.Engine.Platform.Media;

/// <summary>Decodes MP4 files with ffmpeg: the sound track at once, and the frames while they are played.</summary>
public sealed class FfmpegDecoder : IVideoDecoder
{
    /// <summary>In pixels and seconds. They bound the memory for the frames and the sound track.</summary>
    const int MaxSide = 4096, MaxDuration = 600;

    const float MaxFrameRate = 60;

    public bool IsAvailable => Ffmpeg.IsInstalled;

    public IVideo Open(Files files, string path)
    {
        // MP4 needs a seekable input, so a file inside a zip package is copied out.
        var diskPath = files.DiskPath(path);
        var copy = diskPath == null ? CopyToDisk(files, path) : null;
        try
        {
            // With the format fixed, a playlist that poses as a video can't make ffmpeg open other files or URLs.
            string[] input = ["-f", "mov", "-protocol_whitelist", "file", "-i", $"file:{diskPath ?? copy}"];
            var (info, frameRate) = ReadInfo(input);
            return new FfmpegVideo(input, info, frameRate, copy);
        }
        catch when (copy != null)
        {
            File.Delete(copy);
            throw;
        }
    }

    static string CopyToDisk(Files files, string path)
    {
        using var source = files.Open(path) ?? throw new FileNotFoundException("it is missing");
        var copy = Path.GetTempFileName();
        using var target = File.OpenWrite(copy);
        source.CopyTo(target);
        return copy;
    }

    static (VideoInfo Info, float FrameRate) ReadInfo(string[] input)
    {
        const string Entries = "stream=codec_type,width,height,r_frame_rate,duration:stream_side_data=rotation";
        using var probe = Ffmpeg.Probe([.. input, "-show_entries", Entries, "-of", "compact"]);
        var (info, frameRate, hasSound) = ParseStreams(Encoding.UTF8.GetString(probe.Finish()));
        return (hasSound ? info with { Sound = ReadSound(input, info.Duration) } : info, frameRate);
    }

    /// <summary>Parses ffprobe's compact output: a line for each stream.</summary>
    internal static (VideoInfo Info, float FrameRate, bool HasSound) ParseStreams(string output)
    {
        var streams = output.Split('\n').Select(ParseStream).ToList();
        var video = streams.Find(static stream => stream["codec_type"].Contains("video"))
            ?? throw new InvalidDataException("it has no video stream");
        var (width, height, duration) = (Number(video, "width"), Number(video, "height"), Number(video, "duration"));
        var frameRate = Math.Min(Number(video, "r_frame_rate"), MaxFrameRate);
        var isInRange = (width, height, duration, frameRate)
            is ( >= 1 and <= MaxSide, >= 1 and <= MaxSide, > 0 and <= MaxDuration, > 0);
        if (!isInRange) throw new InvalidDataException("its size, length or frame rate is out of range");
        // A phone that is held upright stores its frames lying on their side; ffmpeg turns them while it decodes.
        if (Number(video, "rotation") % 180 is 90 or -90) (width, height) = (height, width);
        var hasSound = streams.Exists(static stream => stream["codec_type"].Contains("audio"));
        return (new VideoInfo((int)width, (int)height, duration, Sound: null), frameRate, hasSound);
    }

    static AudioClip? ReadSound(string[] input, float duration)
    {
        const int Channels = AudioMixer.Channels, Rate = AudioMixer.SampleRate;
        var length = duration.ToString(CultureInfo.InvariantCulture);
        // Fills the time before a late sound track with silence.
        const string Filter = "aresample=async=1:first_pts=0";
        string[] output = ["-vn", "-t", length, "-af", Filter, "-ac", $"{Channels}", "-ar", $"{Rate}", "-f", "s16le", "-"];
        using var ffmpeg = Ffmpeg.Convert([.. input, .. output]);
        var samples = MemoryMarshal.Cast<byte, short>(ffmpeg.Finish()).ToArray();
        return samples.Length < Channels ? null : new AudioClip(samples, Channels, Rate);
    }

    /// <summary>
    /// Parses a line such as "stream|codec_type=video|width=720". Recent versions of ffprobe prefix the keys of side data, as in
    /// "side_datum/display_matrix:rotation=90".
    /// </summary>
    static ILookup<string, string> ParseStream(string line) => line.Split('|', StringSplitOptions.TrimEntries)
        .Select(static field => field.Split('=', 2)).ToLookup(static pair => pair[0].Split(':')[^1], static pair => pair[^1]);

    /// <summary>Reads a number or a fraction such as "30000/1001"; NaN if it is neither.</summary>
    static float Number(ILookup<string, string> stream, string key) => (stream[key].FirstOrDefault() ?? "").Split('/')
        .Select(static text => float.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : float.NaN)
        .Aggregate(static (numerator, denominator) => numerator / denominator);
}
