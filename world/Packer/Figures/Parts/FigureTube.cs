using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A tube of a figure or prop, with what the character shader needs: paint, inner lines and skinning.</summary>
sealed record FigureTube(Tube Tube, Rig? Rig)
{
    // An end wider than this is the edge of a piece of cloth, and gets an ink line.
    const float OpenEndRadius = 0.05f;

    // In Uv2.y: no ink line at the end, and for skin also the softer shading.
    const float NoEdge = 0, SkinMarker = -1;

    /// <summary>Adds a copy on the other side.</summary>
    bool IsMirrored { get; init; }

    /// <summary>Skinned to the rig's skirt instead of to the rings' bones.</summary>
    bool IsSkirt { get; init; }

    bool IsSkin { get; init; }

    /// <summary>Returns a vertex's texture coordinates. Unpainted vertices use the texture's clear corner at (0, 0).</summary>
    Func<ShapeVertex, TubePoint, Vector2> Paint { get; init; } = static (_, _) => Vector2.Zero;

    /// <param name="rig">Null for a prop.</param>
    public static FigureTube Read(Statement statement, Palette palette, Rig? rig, Painting? painting)
    {
        var result = new FigureTube(new Tube([]), rig);
        var tube = TubeSyntax.Read(statement, palette, ReadOption, rig == null ? null : rig.Find);
        return result with { Tube = tube };

        bool ReadOption(string option, WordReader words)
        {
            var changed = option switch
            {
                "mirror" => result with { IsMirrored = true },
                "skin" => result with { IsSkin = true },
                "skirt" when rig?.Skirt == null => throw words.Error("The skeleton has no skirt."),
                "skirt" => result with { IsSkirt = true },
                "paint" => result with { Paint = Projection(Region(words), words.Vector2(), words.Number()) },
                "wrap" => result with { Paint = Wrapping(Region(words), words, statement.Children.Count) },
                _ => null,
            };
            result = changed ?? result;
            return changed != null;
        }

        Rect Region(WordReader words) => (painting ?? throw words.Error("Name a texture first.")).ReadRegion(words);
    }

    public FigureTube WithRings(Func<Ring, Ring> change) =>
        this with { Tube = Tube with { Rings = [.. Tube.Rings.Select(change)] } };

    public MeshBuilder Build()
    {
        var hasEdge = Tube.Rings[^1].Radius.X > OpenEndRadius || Tube.Folds.Count > 0;
        var side = Tube.Build((vertex, point) => vertex with
        {
            Uv = Paint(vertex, point),
            Uv2 = vertex.Uv2 with { Y = IsSkin ? SkinMarker : hasEdge ? vertex.Uv2.Y : NoEdge },
            Weight = IsSkirt ? Rig!.Skirt!.WeightAt(vertex.Position) : vertex.Weight,
        });
        DistantTube.AddTriangles(side, Tube.Sides, IsSkin);
        var mesh = new MeshBuilder();
        mesh.Append(side);
        if (IsMirrored) mesh.Append(side, Mirror.Matrix);
        for (var i = side.Vertices.Count; i < mesh.Vertices.Count && Rig != null; i++)
        {
            var vertex = mesh.Vertices[i];
            vertex.Weight = IsSkirt ? Rig.Skirt!.WeightAt(vertex.Position) : OnOtherSide(vertex.Weight, Rig);
            mesh.Vertices[i] = vertex;
        }
        return mesh;
    }

    static BoneWeight OnOtherSide(BoneWeight weight, Rig rig) =>
        weight with { Bone0 = rig.Twin(weight.Bone0), Bone1 = rig.Twin(weight.Bone1) };

    /// <summary>Projects a region along z onto a square, as a viewer in front of the figure sees it.</summary>
    static Func<ShapeVertex, TubePoint, Vector2> Projection(Rect region, Vector2 center, float size) => (vertex, _) =>
    {
        var offset = (vertex.Position.Xy() - center) / size;
        return Within(region, new Vector2(0.5f - offset.X, 0.5f + offset.Y));
    };

    /// <summary>Reads two ring numbers and wraps a region once around the tube between them, its top at the first.</summary>
    static Func<ShapeVertex, TubePoint, Vector2> Wrapping(Rect region, WordReader words, int ringCount)
    {
        var first = words.Integer(0, ringCount - 2);
        var last = words.Integer(first + 1, ringCount - 1);
        return (_, point) => point.Segment < first || point.Segment >= last
            ? Vector2.Zero
            : Within(region, new Vector2(point.Around, (last - point.Segment - point.Fraction) / (last - first)));
    }

    static Vector2 Within(Rect region, Vector2 fraction) =>
        Vector2.Lerp(region.Min, region.Max, Vector2.Clamp(fraction, Vector2.Zero, Vector2.One));
}
