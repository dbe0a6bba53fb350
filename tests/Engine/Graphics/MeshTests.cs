/*
 * Checks Mesh.Combine by joining two small meshes, with their submeshes merged into one or kept
 * apart, and comparing indices, vertices, colours and bounds.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public class MeshTests
{
    [Theory]
    [InlineData(true, "0 1 2 3 4 5")]
    [InlineData(false, "0 1 2|3 4 5")]
    public void Combining_meshes_offsets_their_triangle_indices(bool merge, string triangles)
    {
        // This mesh has no colours, so its three vertices become white in the result. Normals are
        // missing from both meshes and stay empty.
        var plain = new Mesh
        {
            Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX],
            Submeshes = { new[] { 0, 1, 2 }, new[] { 2, 1, 0 } },
        };
        var painted = new Mesh
        {
            Vertices = [Vector3.UnitZ, Vector3.One, 2 * Vector3.UnitX],
            Submeshes = { new[] { 0, 1, 2 } },
            Colors = [new(1, 2, 3, 4), default, default],
        };
        var whole = Mesh.Combine([plain, painted], merge);
        // Indices of the second mesh move up by the 3 vertices before it: 0 1 2 becomes 3 4 5.
        // Only the first submesh of the plain mesh appears; its 2 1 0 is in neither expected
        // result.
        Assert.Equal(triangles, string.Join('|', whole.Submeshes.Select(one => string.Join(' ', one))));
        Assert.Empty(whole.DistantSubmeshes);
        Assert.Equal([.. plain.Vertices, .. painted.Vertices], whole.Vertices);
        Assert.Equal([Color.White, Color.White, Color.White, .. painted.Colors], whole.Colors);
        Assert.Empty(whole.Normals);
        Assert.Equal((Vector3.Zero, new Vector3(2, 1, 1)), whole.Bounds);

        // A part without distant submeshes keeps its full ones.
        painted.DistantSubmeshes.Add([2, 1, 0]);
        whole = Mesh.Combine([plain, painted], merge);
        // The distant triangle 2 1 0 becomes 5 4 3, after the full triangle of the plain mesh.
        Assert.Equal([0, 1, 2, 5, 4, 3], whole.DistantSubmeshes.SelectMany(static one => one));
        Assert.Equal(whole.Submeshes.Count, whole.DistantSubmeshes.Count);
    }
}
