/*
 * Decides which compilers a pack runs, and links those that work with another compiler's instance.
 */
namespace Vorn.Packing;

static class SourceCompilers
{
    /// <summary>Creates the compilers for one pack, in the order in which they run.</summary>
    public static ISourceCompiler[] Create()
    {
        // These are created ahead of the list because later constructors take some of them; the
        // list must hold the same instances.
        var scenery = new SceneryCompiler();
        var scenes = new SceneCompiler(scenery);
        var looks = new LookCompiler();
        var rules = new RulesCompiler();
        var maps = new MapCompiler(scenes);
        // A compiler that is passed to others stands before them: scenery before scenes, scenes
        // before maps, maps before TaskCompiler.
        return
        [
            new FigureCompiler(),
            new PropCompiler(),
            new TextCompiler(),
            new ShaderIncludes(),
            new UiStyleCheck(),
            new EffectCompiler(),
            new SoundCompiler(),
            new FilmCompiler(),
            new BrushFontCompiler(),
            scenery,
            new GltfCompiler(),
            scenes,
            new EntityCompiler(),
            looks,
            rules,
            new StoryCompiler(),
            maps,
            new TaskCompiler(maps),
            new ScriptCheck(),
            new ScriptTableRules(maps, looks, rules),
        ];
    }
}
