using System.Numerics;

namespace Vorn.Engine;

/// <summary>The part of a picture that a filled image shows.</summary>
readonly struct ImageFill(Rect area, Rect uv, Color32 color)
{
    // Where the radial methods turn, as shares of the area, by their origins.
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

    void AddPart(Geometry into, Rect share) => into.AddQuad(
        Rect.Between(area.At(share.Min), area.At(share.Max)), Rect.Between(uv.At(share.Min), uv.At(share.Max)), color);

    /// <summary>A fan of triangles around a centre, clockwise in either case.</summary>
    /// <param name="start">The direction, in degrees from the right counterclockwise, where the full turn begins.</param>
    /// <param name="turn">How far it turns clockwise when the amount is 1.</param>
    void AddFan(Geometry into, Vector2 center, float start, float turn, float amount, bool clockwise)
    {
        var (from, to) = clockwise ? (0, amount * turn) : ((1 - amount) * turn, turn);
        into.Add(At(center));
        into.Add(AtEdge(center, start - from));
        // A corner of the area lies halfway between any two of its sides.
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
    /// Where a ray from the centre leaves the area. Angles count as if it reached equally far up, down and to the sides.
    /// </summary>
    Vertex AtEdge(Vector2 center, float degrees)
    {
        var (y, x) = MathF.SinCos(float.DegreesToRadians(degrees));
        var reach = Vector2.Max(center, Vector2.One - center);
        return At(center + (new Vector2(x, y) / MathF.Max(MathF.Abs(x), MathF.Abs(y)) * reach));
    }

    Vertex At(Vector2 share) => new(new Vector3(area.At(share), 0), uv.At(share), color);
}
