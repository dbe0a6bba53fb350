using System.Numerics;

namespace Vorn.Engine;

/// <summary>Builds the geometry of a filled image.</summary>
readonly struct ImageFill(Rect area, Rect uv, Color32 color)
{
    // Centres of the radial fills in normalized coordinates, indexed by fill origin.
    static readonly Vector2[] Corners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    static readonly Vector2[] Edges = [new(0.5f, 0), new(0, 0.5f), new(0.5f, 1), new(1, 0.5f)];
    static readonly Vector2 Middle = new(0.5f);

    public void Add(Geometry into, FillMethod method, int origin, float amount, bool clockwise)
    {
        if (amount <= 0) return;
        if (amount >= 1)
        {
            into.AddQuad(area, uv, color);
            return;
        }
        origin &= 3;
        switch (method)
        {
            case FillMethod.Horizontal: AddPart(into, new Rect(origin == 0 ? 0 : 1 - amount, 0, amount, 1)); break;
            case FillMethod.Vertical: AddPart(into, new Rect(0, origin == 0 ? 0 : 1 - amount, 1, amount)); break;
            case FillMethod.Radial90: AddFan(into, Corners[origin], 90 - (90 * origin), 90, amount, clockwise); break;
            case FillMethod.Radial180: AddFan(into, Edges[origin], 180 - (90 * origin), 180, amount, clockwise); break;
            case FillMethod.Radial360: AddFan(into, Middle, (90 * origin) - 90, 360, amount, clockwise); break;
        }
    }

    void AddPart(Geometry into, Rect normalized) => into.AddQuad(
        Rect.Between(area.At(normalized.Min), area.At(normalized.Max)),
        Rect.Between(uv.At(normalized.Min), uv.At(normalized.Max)), color);

    /// <summary>Adds a triangle fan around a centre. The winding is clockwise for either fill direction.</summary>
    /// <param name="start">Angle at which the full sweep begins, in degrees counterclockwise from +x.</param>
    /// <param name="sweep">Clockwise sweep in degrees when the amount is 1.</param>
    void AddFan(Geometry into, Vector2 center, float start, float sweep, float amount, bool clockwise)
    {
        var (from, to) = clockwise ? (0, amount * sweep) : ((1 - amount) * sweep, sweep);
        into.Add(At(center));
        into.Add(AtEdge(center, start - from));
        // The rectangle's corners are at 45 degrees plus multiples of 90.
        for (var corner = 45f; corner < to; corner += 90)
        {
            if (corner > from) AddCorner(into, center, start - corner);
        }
        AddCorner(into, center, start - to);
    }

    void AddCorner(Geometry into, Vector2 center, float degrees)
    {
        into.Add(AtEdge(center, degrees));
        var last = into.Vertices.Length - 1;
        into.AddTriangle(0, last - 1, last);
    }

    /// <summary>
    /// Returns the vertex where a ray from the centre leaves the area. Angles treat the area as a square around the centre.
    /// </summary>
    Vertex AtEdge(Vector2 center, float degrees)
    {
        var (y, x) = MathF.SinCos(float.DegreesToRadians(degrees));
        var extents = Vector2.Max(center, Vector2.One - center);
        return At(center + (new Vector2(x, y) / MathF.Max(MathF.Abs(x), MathF.Abs(y)) * extents));
    }

    Vertex At(Vector2 normalized) => new(new Vector3(area.At(normalized), 0), uv.At(normalized), color);
}
