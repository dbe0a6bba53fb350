using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A placed object together with its shape.</summary>
sealed record PlacedModel(PlacedObject Object, SceneryModel Model);

/// <summary>Collects what stands in a scene. Pieces that consist of cards only are dissolved, to be merged into chunks.</summary>
sealed class SceneContents(SceneryCompiler scenery)
{
    const string EffectPrefix = "fx_";

    // Larger cards, such as mist, must be sorted against trees, so they stay objects of their own.
    const float MaxMergedCardSize = 2;

    readonly HashSet<SceneryModel> used = [];

    public List<PlacedObject> Objects { get; } = [];

    public List<PlacedModel> Models { get; } = [];

    /// <summary>In world space.</summary>
    public List<Card> LooseCards { get; } = [];

    public FloorPlan FloorPlan { get; } = new();

    /// <summary>The sources of all pieces in use.</summary>
    public IEnumerable<Source> Inputs =>
        used.SelectMany(static model => model.Inputs).Distinct().OrderBy(static source => source.Path, StringComparer.Ordinal);

    public SceneryModel? Find(string piece) => scenery.Find(piece);

    public void Add(PlacedObject placed)
    {
        if (scenery.Find(placed.Template) is not { } model)
        {
            Objects.Add(placed with { IsEffect = placed.Template.StartsWith(EffectPrefix, StringComparison.Ordinal) });
            return;
        }
        used.Add(model);
        var transform = placed.LocalToWorld;
        if (IsMerged(model))
        {
            LooseCards.AddRange(model.Cards.Select(card => card.Transformed(transform)));
            return;
        }
        var (min, max) = model.Bounds;
        Vector3[] corners = [min, max, min with { X = max.X }, max with { X = min.X }];
        var bounds = GroundPlane.BoundsOf(corners.Select(corner => Vector3.Transform(corner, transform).OnGround()));
        Objects.Add(placed with { Bounds = bounds });
        Models.Add(new PlacedModel(Objects[^1], model));
        FloorPlan.Add(model, transform);
    }

    static bool IsMerged(SceneryModel model) =>
        !model.HasSolid && model.Cards.All(static card => card.Size <= MaxMergedCardSize);
}
