namespace Vorn.Packing;

/// <summary>Parses the scene layouts and generates their ground, water, scattered cards and lightmaps.</summary>
sealed class SceneCompiler : ISourceCompiler
{
    public IReadOnlyList<string> Kinds => [SceneLayout.Kind];

    /// <summary>The layouts without errors, for the compilers that run later.</summary>
    public List<SceneLayout> Layouts { get; } = [];

    public void Compile(SourceSet sources) =>
        sources.ForEach(SceneLayout.Kind, source => Layouts.Add(new SceneLayout(source, sources.Palette)));
}
