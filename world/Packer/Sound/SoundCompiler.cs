namespace Vorn.Packing;

/// <summary>
/// Turns each sound and piece of music of the .sounds sources into the clip "audio/NAME". world/Content/audio/README.md
/// describes the syntax.
/// </summary>
sealed class SoundCompiler : ISourceCompiler
{
    const string Kind = "sounds";

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources) => sources.ForEach(Kind, source =>
    {
        foreach (var statement in Statement.Parse(source)) Bake(sources, statement);
    });

    static void Bake(SourceSet sources, Statement statement)
    {
        Recording recording = statement.Keyword switch
        {
            "sound" => new SoundEffect(),
            "music" => new Music(),
            _ => throw statement.UnknownKeyword(),
        };
        var words = statement.Arguments();
        var name = words.Word();
        if (sources.FindAsset($"audio/{name}") != null) throw words.Error($"There is a sound '{name}' already.");
        words.ExpectEnd();
        recording.Read(statement);
        sources.Bake($"audio/{name}.wav", [statement.Source], recording.RenderFile);
    }
}
