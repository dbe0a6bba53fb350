using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A parsed "scene/NAME.layout": the one description of a scene, from which all its data is derived.</summary>
sealed class SceneLayout
{
    public const string Kind = "layout";

    public SceneLayout(Source source, Palette palette)
    {
        Source = source;
        var features = new TerrainFeatures();
        var statements = Statement.Parse(source);
        foreach (var statement in statements)
        {
            if (statement.Keyword == "map") MapStatements.Add(statement);
            else if (!features.Read(statement) && !Environment.Read(statement, palette)) throw statement.UnknownKeyword();
        }
        var ground = statements.Find(static statement => statement.Keyword == "ground");
        if (ground == null || features.Boundaries.Count == 0) throw new SourceException("Expected 'ground' and 'boundary'.");
        Terrain = new Terrain(features);
        WalkableExtent = GroundPlane.BoundsOf(
            features.Boundaries.SelectMany(static course => course.Legs).Select(static leg => leg.From.Point));
    }

    public Source Source { get; }

    public string Name => Source.Name;

    /// <summary>The sources that the layout's geometry depends on, for <see cref="SourceSet.Bake"/>.</summary>
    public IReadOnlyList<Source> Inputs => [Source];

    public SceneEnvironment Environment { get; } = new();

    public Terrain Terrain { get; }

    public List<PlacedObject> Objects { get; } = [];

    /// <summary>The ids of the lightmap textures, by slot.</summary>
    public List<string> Lightmaps { get; } = [];

    /// <summary>The "map" statements, unparsed: the nodes and spawns of each map that uses this scene.</summary>
    public List<Statement> MapStatements { get; } = [];

    /// <summary>Contains every point that has a <see cref="Floor"/>.</summary>
    public Rect WalkableExtent { get; }

    /// <summary>The height at which a figure stands; null in water, in obstacles and outside the boundary. Thread-safe.</summary>
    public float? Floor(Vector2 point) => Terrain.IsWalkable(point) ? Terrain.Height(point) : null;
}
