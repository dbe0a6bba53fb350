namespace Vorn.Packing;

/// <summary>
/// Turns each "piece" of the ".scenery" sources into the template scene/go/NAME with its meshes, and paints their textures.
/// </summary>
sealed class SceneryCompiler : ISourceCompiler
{
    public const string SolidMaterial = "scene/mat/solid", CardMaterial = "scene/mat/foliage";

    /// <summary>Cards on the ground are drawn before everything that stands on it.</summary>
    public const int FlatCardOrder = -2;

    const string Kind = "scenery";

    readonly Dictionary<string, SceneryModel> models = [];

    public IReadOnlyList<string> Kinds => [Kind, CardAtlas.Kind, StrokeTexture.Kind];

    /// <summary>Null for an unknown piece, or one whose source has an error.</summary>
    public SceneryModel? Find(string name) => models.GetValueOrDefault(name);

    public void Compile(SourceSet sources)
    {
        var problems = sources.Problems.Count;
        var atlas = new CardAtlas(sources);
        var definitions = new Dictionary<string, Statement>();
        sources.ForEach(StrokeTexture.Kind, source => StrokeTexture.Compile(sources, source));
        sources.ForEach(Kind, source => Expander.Define(definitions, source, "piece", "shape"));
        // Images or shapes are missing now, and every piece that uses one would report that again.
        if (sources.Problems.Count > problems) return;
        sources.ForEach(Kind, source =>
        {
            foreach (var (name, statement) in definitions.Where(pair => pair.Value.Source == source))
            {
                if (statement.Keyword != "piece") continue;
                models[name] = new SceneryModel(name, definitions, sources.Palette, atlas);
                EmitTemplate(sources, models[name]);
            }
        });
    }

    static void EmitTemplate(SourceSet sources, SceneryModel model)
    {
        var template = new MeshTemplate(sources, model.Name, model.Inputs);
        var cards = model.Cards.ToLookup(static card => card.IsFlat);
        if (model.HasSolid) template.AddChild("solid", SolidMaterial, 0, () => model.Solid);
        if (cards.Contains(false)) template.AddChild("cards", CardMaterial, 0, () => CardMesh.BuildForAnyYaw(cards[false]));
        if (cards.Contains(true))
        {
            template.AddChild("ground", CardMaterial, FlatCardOrder, () => CardMesh.BuildForAnyYaw(cards[true]));
        }
        template.Emit();
    }
}
