using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A point of a <see cref="Course"/>, with half the course's width there.</summary>
readonly record struct Station(Vector2 Point, float Radius)
{
    public static Station Lerp(Station from, Station to, float t) =>
        new(Vector2.Lerp(from.Point, to.Point, t), float.Lerp(from.Radius, to.Radius, t));
}

/// <summary>A straight piece of a <see cref="Course"/>.</summary>
readonly record struct Leg(Station From, Station To)
{
    public Vector2 Direction => (To.Point - From.Point).Normalized();

    public Rect Bounds => GroundPlane.BoundsOf([From.Point, To.Point]).Grown(Math.Max(From.Radius, To.Radius));

    /// <summary>The distance to the leg's edge; negative inside.</summary>
    public float Distance(Vector2 point)
    {
        var along = To.Point - From.Point;
        var t = Math.Clamp(Vector2.Dot(point - From.Point, along) / (along.LengthSquared() + 1e-9f), 0, 1);
        return Vector2.Distance(point, From.Point + (along * t)) - From.Radius - ((To.Radius - From.Radius) * t);
    }
}

/// <summary>A smooth line of varying width on the ground: a path, a stream, a fence. A single point makes a disc.</summary>
sealed class Course
{
    const int SmoothingPasses = 2;

    Course(List<Station> stations) => Legs = [.. stations.Zip(stations.Skip(1), static (from, to) => new Leg(from, to))];

    public Leg[] Legs { get; }

    /// <summary>Reads "KEYWORD RADIUS" with rows "X Z [RADIUS]". A radius holds until it is changed.</summary>
    public static Course Parse(Statement statement)
    {
        var header = statement.Arguments();
        var radius = header.Number();
        header.ExpectEnd();
        return Parse(statement, radius);
    }

    public static Course Parse(Statement statement, float radius)
    {
        var stations = new List<Station>();
        foreach (var row in statement.Children.Select(static child => child.Words()))
        {
            stations.Add(new Station(row.Vector2(), radius = row.NumberOr(radius)));
            row.ExpectEnd();
        }
        if (stations.Count == 0) throw statement.Error("Expected indented rows of x and z.");
        if (stations.Count == 1) stations.Add(stations[0]);
        for (var pass = 0; pass < SmoothingPasses; pass++) stations = CutCorners(stations);
        return new Course(stations);
    }

    /// <summary>Points at equal distances along the middle line.</summary>
    public IEnumerable<Vector2> Steps(float spacing)
    {
        var next = 0f;
        foreach (var leg in Legs)
        {
            var length = Vector2.Distance(leg.From.Point, leg.To.Point);
            for (; next < length; next += spacing) yield return leg.From.Point + (leg.Direction * next);
            next -= length;
        }
    }

    // Chaikin's corner cutting. The two ends stay where they are.
    static List<Station> CutCorners(List<Station> stations)
    {
        var cut = stations.Zip(stations.Skip(1))
            .SelectMany(static pair => new[] { 0.25f, 0.75f }.Select(t => Station.Lerp(pair.First, pair.Second, t))).ToList();
        cut[0] = stations[0];
        cut[^1] = stations[^1];
        return cut;
    }
}
