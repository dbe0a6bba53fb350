using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A hipped roof with sagging slopes, lifted corners, and trim along its eaves, hips and ridge.</summary>
/// <param name="Center">At the height of the eaves.</param>
/// <param name="Size">Width along the ridge, height and depth.</param>
sealed record Roof(Vector3 Center, Vector3 Size, Color Color, Color EaveColor, Color RidgeColor)
{
    const int Rows = 4;
    const float TilesPerMetre = 0.5f;

    /// <summary>More than 4 makes a regular polygon that rises to a point.</summary>
    public int Sides { get; init; } = 4;

    /// <summary>The length of the ridge, in metres.</summary>
    public float Ridge { get; init; } = Math.Max(0, Size.X - (0.8f * Size.Z));

    /// <summary>How far the corners curl up, in metres.</summary>
    public float Lift { get; init; }

    /// <summary>The exponent of the slopes: 1 is straight, more sags and less bulges.</summary>
    public float Sag { get; init; } = 1.7f;

    /// <summary>The radius of the hips, in metres.</summary>
    public float Trim { get; init; } = 0.06f;

    public Surface Surface { get; init; } = Surface.Tiles;

    int Columns => Lift == 0 ? 1 : 8;

    public MeshBuilder Build()
    {
        var mesh = new MeshBuilder();
        for (var side = 0; side < Sides; side++)
        {
            mesh.Append(Slope(side));
            mesh.Append(Eave(side));
            if (Lift > 0) mesh.Append(Hip(side));
        }
        if (Ridge > 0) mesh.Append(RidgeBeam());
        return mesh;
    }

    static MeshBuilder TrimTube(IEnumerable<Ring> rings, Vector3 sideAxis) =>
        new Tube([.. rings]) { Sides = 4, Steps = 1, SideAxis = sideAxis }
            .Build(static (vertex, _) => vertex with { Uv2 = SurfaceCode.Smooth(Surface.Plain) });

    /// <summary>Corners are numbered from the front left, counter-clockwise when seen from above.</summary>
    Vector3 Corner(int index)
    {
        var angle = (index - 0.5f) * MathF.Tau / Sides;
        var direction = new Vector3(MathF.Sin(angle), 0, -MathF.Cos(angle));
        return direction * Size / 2 / MathF.Cos(MathF.PI / Sides);
    }

    /// <param name="along">0 to 1 along the side.</param>
    /// <param name="down">0 at the ridge, 1 at the eave.</param>
    Vector3 PointAt(int side, float along, float down)
    {
        var point = Vector3.Lerp(OnHip(Corner(side)), OnHip(Corner(side + 1)), along);
        var curl = Lift * down * down * MathF.Pow(MathF.Abs((2 * along) - 1), 3.5f);
        return Center + point with { Y = (Size.Y * MathF.Pow(1 - down, Sag)) + curl };

        Vector3 OnHip(Vector3 corner) => Vector3.Lerp(new Vector3(MathF.CopySign(Ridge / 2, corner.X), 0, 0), corner, down);
    }

    MeshBuilder Slope(int side)
    {
        var mesh = new MeshBuilder();
        var eave = (Corner(side + 1) - Corner(side)).Normalized();
        var length = new Vector2(Size.Y, Size.Z / 2).Length();
        mesh.AddGrid(Columns, Rows, (column, row) =>
        {
            var down = 1 - ((float)row / Rows);
            var position = PointAt(side, (float)column / Columns, down);
            return new ShapeVertex(position, Color.Lerp(Color, EaveColor, 0.4f * down).WithAlpha(0))
            {
                Uv = new Vector2(Vector3.Dot(position - Center, eave), (1 - down) * length) * TilesPerMetre,
                Uv2 = SurfaceCode.Smooth(Surface),
            };
        });
        mesh.SmoothNormals();
        return mesh;
    }

    MeshBuilder Eave(int side)
    {
        var points = Enumerable.Range(0, Columns + 1).Select(column => PointAt(side, (float)column / Columns, 1));
        var rings = points.Select(point => new Ring(point - (Vector3.UnitY * Trim / 2), new(Trim * 0.8f), EaveColor));
        return TrimTube(rings, Vector3.UnitY);
    }

    MeshBuilder Hip(int side)
    {
        var points = Enumerable.Range(0, Rows + 1).Select(row => PointAt(side, 0, (float)row / Rows));
        var rings = points.Select(point => new Ring(point + (Vector3.UnitY * Trim / 2), new(Trim), RidgeColor)).ToList();
        var outwards = (rings[^1].Center - rings[^2].Center).Normalized();
        rings.Add(new Ring(rings[^1].Center + ((outwards + Vector3.UnitY) * Trim * 3), Vector2.Zero, RidgeColor));
        return TrimTube(rings, Vector3.UnitY);
    }

    /// <summary>Its ends rise like horns on a roof with lifted corners.</summary>
    MeshBuilder RidgeBeam()
    {
        // In multiples of Trim, from the end of the ridge.
        (float X, float Y, float Radius)[] half = Lift > 0
            ? [(-3, 0, 1.5f), (2, 1.5f, 1.4f), (4, 4, 1), (3, 7, 0)]
            : [(0, 0, 1.3f), (0.1f, 0, 0)];
        return TrimTube([.. Half(-1).Reverse(), .. Half(1)], Vector3.UnitZ);

        IEnumerable<Ring> Half(int sign) => half.Select(point => new Ring(
            Center + new Vector3(sign * ((Ridge / 2) + (point.X * Trim)), Size.Y + ((point.Y + 0.5f) * Trim), 0),
            new(point.Radius * Trim), RidgeColor));
    }
}
