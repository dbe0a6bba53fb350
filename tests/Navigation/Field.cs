/*
 * Supplies the navigation tests with one mesh file, baked once from a floor function, and with
 * queries and random points on it.
 */
using System.Drawing;
using System.Numerics;

namespace Vorn.Navigation.Tests;

/// <summary>20 m square of rolling ground, with a rock of radius 2 in the middle.</summary>
static class Field
{
    public static readonly byte[] File = NavMeshBaker.Bake(new RectangleF(-10, -10, 20, 20), Floor)!.ToArray();

    public static float? Floor(Vector2 point) => point.Length() < 2 ? null : MathF.Sin(point.X / 3) * MathF.Cos(point.Y / 4);

    public static NavMeshSerializer Load() => NavMeshSerializer.Read(File);

    public static NavMeshQuery Query(this NavMeshSerializer stored)
    {
        using var mesh = stored.Reconstitute();
        return new NavMeshQuery(mesh);
    }

    /// <summary>
    /// Stays half a metre inside the edge. The height is 0, not the floor's, so a search must find
    /// it.
    /// </summary>
    public static Vector3 RandomPoint(Random random) =>
        new((random.NextSingle() * 19) - 9.5f, 0, (random.NextSingle() * 19) - 9.5f);
}
