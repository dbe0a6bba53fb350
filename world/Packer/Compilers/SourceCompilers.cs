namespace Vorn.Packing;

static class SourceCompilers
{
    /// <summary>Creates the compilers for one pack, in the order in which they run.</summary>
    public static ISourceCompiler[] Create() =>
    [
        new FigureCompiler(),
        new PropCompiler(),
        new TextCompiler(),
        new ShaderIncludes(),
        new SceneryCompiler(),
        new GltfCompiler(),
        new SceneCompiler(),
        new EntityCompiler(),
    ];
}
