using Vorn.Engine.Platform.Media;

namespace Vorn.Packing;

/// <summary>Turns each .film source and the animated SVG beside it into an MP4 file. See world/Content/video/README.md.</summary>
sealed class FilmCompiler : ISourceCompiler
{
    const string Kind = "film";

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources) => sources.ForEach(Kind, source =>
    {
        var drawing = sources.Claim($"{source.Id}.svg") ?? throw new SourceException($"There is no '{source.Name}.svg'.");
        var film = Film.Read(source, drawing);
        // Without ffmpeg the game couldn't play the film either, and skips it.
        if (Ffmpeg.IsInstalled) sources.Bake($"{source.Id}.file.mp4", [drawing, source], film.Encode, survivesRebuild: true);
    });
}
