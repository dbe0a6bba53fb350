using Vorn.Engine.Platform.Media;

namespace Vorn.Packing;

/// <summary>An animated drawing and its sound track.</summary>
sealed class Film
{
    const int FrameRate = 24;

    /// <summary>Static noise, for the grain of paper. Since it doesn't move, it costs the encoder little.</summary>
    const string Filters = "scale=out_color_matrix=bt709,format=yuv420p,noise=c0s=5:c0f=u";

    readonly Source drawing;
    readonly SoundEffect sound = new();
    float seconds;
    bool hasSound;

    Film(Source drawing) => this.drawing = drawing;

    public static Film Read(Source source, Source drawing)
    {
        var film = new Film(drawing);
        foreach (var statement in Statement.Parse(source))
        {
            var words = statement.Arguments();
            switch (statement.Keyword)
            {
                case "length": film.seconds = words.Number(0.1f, 60); break;
                case "sound":
                    film.sound.Read(statement);
                    film.hasSound = true;
                    break;
                default: throw statement.UnknownKeyword();
            }
            words.ExpectEnd();
        }
        return film.seconds > 0 && film.hasSound ? film : throw new SourceException("A film needs a 'length' and a 'sound'.");
    }

    /// <summary>Returns an MP4 file with H.264 and AAC streams.</summary>
    public byte[] Encode()
    {
        using var animation = ReadDrawing();
        if (animation.Width % 2 + animation.Height % 2 > 0) throw new SourceException("A film's width and height must be even.");
        var folder = Directory.CreateTempSubdirectory("vorn-film-");
        try
        {
            var (soundFile, filmFile) = (Path.Combine(folder.FullName, "sound.wav"), Path.Combine(folder.FullName, "film.mp4"));
            File.WriteAllBytes(soundFile, sound.RenderFile());
            using var ffmpeg = Ffmpeg.Convert(Arguments($"{animation.Width}x{animation.Height}", soundFile, filmFile));
            // On one thread, the sample film's frames took half the time of a full pack.
            foreach (var frames in Enumerable.Range(0, (int)MathF.Round(seconds * FrameRate)).Chunk(Environment.ProcessorCount))
            {
                var images = frames.AsParallel().AsOrdered().Select(frame => animation.Render((float)frame / FrameRate));
                foreach (var image in images) ffmpeg.Input.Write(image);
            }
            ffmpeg.Finish();
            return File.ReadAllBytes(filmFile);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    AnimatedSvg ReadDrawing()
    {
        try
        {
            return new AnimatedSvg(drawing.TextBytes);
        }
        catch (SourceException e)
        {
            // Without a path, the position would be taken for one in the generated file.
            throw new SourceException(e.Message, e.Line, e.Column) { Path = drawing.Origin };
        }
    }

    // A fixed thread count and "bitexact" give the same bytes in every run, so that clients don't download the film again.
    string[] Arguments(string size, string soundFile, string filmFile) =>
    [
        "-f", "rawvideo", "-pix_fmt", "rgba", "-s", size, "-r", $"{FrameRate}", "-i", "-", "-i", $"file:{soundFile}",
        "-vf", Filters, "-c:v", "libx264", "-preset", "superfast", "-crf", "24", "-threads", "2", "-colorspace", "bt709",
        "-af", FormattableString.Invariant($"atrim=end={seconds},areverse,afade=d=0.6,areverse"), "-c:a", "aac",
        "-fflags", "+bitexact", "-flags", "+bitexact", $"file:{filmFile}",
    ];
}
