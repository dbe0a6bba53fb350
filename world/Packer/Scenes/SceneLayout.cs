using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A parsed "scene/NAME.layout": the one description of a scene, from which all its data is derived.</summary>
sealed class SceneLayout
{
    public const string Kind = "layout";

    readonly SceneContents contents;

    public SceneLayout(Source source, Palette palette, SceneryCompiler scenery)
    {
        Source = source;
        contents = new SceneContents(scenery);
        var features = new TerrainFeatures();
        var statements = Statement.Parse(source);
        var remaining = statements.FindAll(statement => !features.Read(statement) && !Environment.Read(statement, palette));
        GroundStatement = statements.Find(static statement => statement.Keyword == "ground")
            ?? throw new SourceException("A layout needs a 'ground' statement.");
        if (!features.WalkableLegs.Any()) throw new SourceException("A layout needs a path or a clearing.");
        Terrain = new Terrain(features);
        WalkableExtent =
            GroundPlane.BoundsOf(features.WalkableLegs.SelectMany(static leg => new[] { leg.Bounds.Min, leg.Bounds.Max }))
            .Grown(features.Verge + 1);
        Populate(remaining);
        Inputs = [source, .. contents.Inputs];
        DivideIntoChunks();
    }

    public Source Source { get; }

    public string Name => Source.Name;

    public Statement GroundStatement { get; }

    /// <summary>The sources that the layout's geometry depends on, for <see cref="SourceSet.Bake"/>.</summary>
    public IReadOnlyList<Source> Inputs { get; }

    public SceneEnvironment Environment { get; } = new();

    public Terrain Terrain { get; }

    public List<PlacedObject> Objects => contents.Objects;

    /// <summary>The objects that are pieces of scenery.</summary>
    public List<PlacedModel> Models => contents.Models;

    public List<Chunk> Chunks { get; } = [];

    public List<LightmapTile> Tiles { get; } = [];

    /// <summary>The ids of the lightmap textures, by slot.</summary>
    /// <remarks>They share the bundle of the lightmap record, which the game opens without any dependencies.</remarks>
    public List<string> Lightmaps => [.. Tiles.Select((_, slot) => $"scene/info/{Name}_lightmap#slot_{slot}.png")];

    /// <summary>The "map" statements, unparsed: the nodes and spawns of each map that uses this scene.</summary>
    public List<Statement> MapStatements { get; } = [];

    /// <summary>Contains every point that has a <see cref="Floor"/>.</summary>
    public Rect WalkableExtent { get; }

    /// <summary>The height at which a figure stands; null in water, in obstacles and outside the boundary. Thread-safe.</summary>
    public float? Floor(Vector2 point)
    {
        if (Terrain.BoundaryDistance(point) >= 0 || contents.FloorPlan.IsBlocked(point)) return null;
        if (contents.FloorPlan.FloorHeight(point) is { } deck) return Math.Max(deck, Terrain.Height(point));
        return Terrain.IsWalkable(point) ? Terrain.Height(point) : null;
    }

    public ImageData BakeLightmap(int slot) => Tiles[slot].Bake(Terrain, contents.Models, Environment.ToLight);

    void Populate(List<Statement> statements)
    {
        var placement = new PlacementReader(Terrain, contents);
        var rules = new List<ScatterRule>();
        foreach (var statement in statements)
        {
            switch (statement.Keyword)
            {
                case "put": placement.ReadPut(statement); break;
                case "line": placement.ReadLine(statement); break;
                case "scatter": rules.Add(new ScatterRule(statement, Terrain, contents)); break;
                case "map": MapStatements.Add(statement); break;
                default: throw statement.UnknownKeyword();
            }
        }
        // Scattered pieces avoid all hand-placed ones, wherever those are written.
        rules.ForEach(new Scatterer(Terrain, contents).Apply);
    }

    void DivideIntoChunks()
    {
        Tiles.AddRange(Terrain.Extent.Squares(LightmapTile.Size).Select(static (area, slot) => new LightmapTile(slot, area)));
        foreach (var area in Terrain.Extent.Squares(TerrainFeatures.ChunkSize))
        {
            var cards = contents.LooseCards.FindAll(card => area.Contains(card.Position.OnGround()));
            Chunks.Add(new Chunk($"{Name}_chunk_{Chunks.Count}", area, Terrain, cards));
            Objects.Add(new PlacedObject(Chunks[^1].Name, area.Center.AtHeight(0), GroundStatement)
            {
                Bounds = area,
                Lightmap = Tiles.First(tile => tile.Area.Contains(area.Center)).UseFor(area),
            });
        }
    }
}
