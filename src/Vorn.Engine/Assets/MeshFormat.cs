/*
 * Converts meshes to and from a flat binary layout. Write emits counts before the arrays they
 * describe, so Read can check the total size from the counts alone before it hands the file to
 * ReadOrEmpty on a worker thread. ReadOrEmpty then slices the arrays without further size checks
 * and tests the indices. Write, ExpectedLength and ReadOrEmpty must agree on the order and element
 * types of the arrays.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// The bundle format of a mesh: seven 32-bit counts (vertices, normals, uv, uv2, colours, weights, submeshes), each
/// submesh's index count, then all arrays in their in-memory layout, little-endian. The distant submeshes may follow: each
/// one's index count, then their arrays.
/// </summary>
public static class MeshFormat
{
    const int Counts = 7;

    /// <summary>
    /// The number of distant submeshes isn't stored: the reader assumes as many as there are
    /// submeshes. DistantSubmeshes must therefore be empty, which writes nothing, or equal
    /// Submeshes in count.
    /// </summary>
    public static byte[] Write(Mesh mesh)
    {
        using var data = new MemoryStream();
        Span<int> counts =
        [
            mesh.Vertices.Length, mesh.Normals.Length, mesh.Uv.Length, mesh.Uv2.Length, mesh.Colors.Length, mesh.Weights.Length,
            mesh.Submeshes.Count,
        ];
        WriteArray<int>(data, counts);
        foreach (var triangles in mesh.Submeshes) WriteArray<int>(data, [triangles.Length]);
        WriteArray<Vector3>(data, mesh.Vertices);
        WriteArray<Vector3>(data, mesh.Normals);
        WriteArray<Vector2>(data, mesh.Uv);
        WriteArray<Vector2>(data, mesh.Uv2);
        WriteArray<Color32>(data, mesh.Colors);
        WriteArray<BoneWeight>(data, mesh.Weights);
        foreach (var triangles in mesh.Submeshes) WriteArray<int>(data, triangles);
        foreach (var triangles in mesh.DistantSubmeshes) WriteArray<int>(data, [triangles.Length]);
        foreach (var triangles in mesh.DistantSubmeshes) WriteArray<int>(data, triangles);
        return data.ToArray();
    }

    /// <summary>Validates the counts immediately and reads the arrays, which may be large, on a worker thread.</summary>
    internal static Mesh Read(AssetInput input)
    {
        var header = MemoryMarshal.Cast<byte, int>(input.Read(0, Counts * sizeof(int)).AsSpan());
        // This excludes negative counts, and counts above the file's length in bytes, which no
        // array could reach.
        if (header.ContainsAnyExceptInRange(0, input.Length)) throw new InvalidDataException("its counts are invalid");
        var vertices = header[0];
        // The slice runs from normals to weights. Each of these arrays is either absent or has one
        // element per vertex.
        foreach (var count in header[1..^1])
        {
            if (count != 0 && count != vertices) throw new InvalidDataException("its arrays differ in length");
        }
        var submeshes = header[^1];
        // Four vertices with positions only and one submesh of six indices give 28 + 4 * 12 = 76
        // bytes, plus (1 + 6) * 4 = 28 for the indices, so 104.
        var length = ExpectedLength(header) + LengthOfIndices(input, Counts * sizeof(int), submeshes);
        // Bytes left over must be the distant submeshes, whose index counts start right where the
        // main data ends. The cast can't overflow, as length is below input.Length here.
        if (length < input.Length) length += LengthOfIndices(input, (int)length, submeshes);
        // The match must be exact: ReadOrEmpty relies on it when it slices, and takes leftover
        // bytes for distant submeshes.
        if (length != input.Length) throw new InvalidDataException("its data ends too soon");
        // The worker's lambda captures only these two values, not the input.
        var (log, name) = (input.App.Log, input.Name);
        return Mesh.FromTask(input.ReadInBackground(0, input.Length, data => ReadOrEmpty(data, log, name)));
    }

    /// <summary>Returns the size in bytes of the submeshes' index counts at an offset, and of the arrays they announce.</summary>
    static long LengthOfIndices(AssetInput input, int offset, int submeshes)
    {
        var counts = MemoryMarshal.Cast<byte, int>(input.Read(offset, submeshes * sizeof(int)).AsSpan());
        if (counts.ContainsAnyExceptInRange(0, input.Length)) throw new InvalidDataException("its index counts are invalid");
        // Starts with the counts themselves, which take four bytes each like the indices. The sum
        // is a long because many valid counts together may exceed an int.
        var length = (long)submeshes;
        foreach (var count in counts) length += count;
        return length * sizeof(int);
    }

    /// <summary>
    /// Covers the header and the per-vertex arrays; the indices are added by LengthOfIndices. The
    /// sizes stand in the order of the header's counts.
    /// </summary>
    static long ExpectedLength(ReadOnlySpan<int> counts)
    {
        ReadOnlySpan<int> sizes =
        [
            Unsafe.SizeOf<Vector3>(), Unsafe.SizeOf<Vector3>(), Unsafe.SizeOf<Vector2>(), Unsafe.SizeOf<Vector2>(),
            Unsafe.SizeOf<Color32>(), Unsafe.SizeOf<BoneWeight>(),
        ];
        var length = (long)Counts * sizeof(int);
        for (var i = 0; i < sizes.Length; i++) length += (long)counts[i] * sizes[i];
        return length;
    }

    /// <summary>
    /// Runs on the worker after Read has returned its mesh, so broken indices are logged and give
    /// an empty mesh instead of an exception.
    /// </summary>
    static MeshArrays ReadOrEmpty(ReadOnlySpan<byte> data, Log log, string name)
    {
        var counts = ReadArray<int>(ref data, Counts);
        var lengths = ReadArray<int>(ref data, counts[^1]);
        // Each ReadArray call moves data forward, and initializers run in the order written.
        // Reordering these lines would read the wrong bytes.
        var mesh = new MeshArrays
        {
            Vertices = ReadArray<Vector3>(ref data, counts[0]),
            Normals = ReadArray<Vector3>(ref data, counts[1]),
            Uv = ReadArray<Vector2>(ref data, counts[2]),
            Uv2 = ReadArray<Vector2>(ref data, counts[3]),
            Colors = ReadArray<Color32>(ref data, counts[4]),
            Weights = ReadArray<BoneWeight>(ref data, counts[5]),
        };
        foreach (var length in lengths) mesh.Submeshes.Add(ReadArray<int>(ref data, length));
        if (data.Length > 0)
        {
            lengths = ReadArray<int>(ref data, counts[^1]);
            foreach (var length in lengths) mesh.DistantSubmeshes.Add(ReadArray<int>(ref data, length));
        }
        if (mesh.Submeshes.Concat(mesh.DistantSubmeshes).Any(triangles => !AreTriangles(triangles, counts[0])))
        {
            log.Error($"Mesh '{name}' is broken: a vertex index is out of range.");
            return new MeshArrays();
        }
        // The file stores no bounds, so they come from the vertices just read.
        mesh.RecalculateBounds();
        return mesh;
    }

    /// <summary>
    /// With four vertices, the indices 0 to 3 pass and 4 fails. The number of indices must be a
    /// multiple of three; none at all is fine.
    /// </summary>
    static bool AreTriangles(int[] indices, int vertices) =>
        indices.Length % 3 == 0 && !indices.AsSpan().ContainsAnyExceptInRange(0, vertices - 1);

    static void WriteArray<T>(Stream data, ReadOnlySpan<T> values) where T : unmanaged =>
        data.Write(MemoryMarshal.AsBytes(values));

    /// <summary>
    /// Copies the next count elements out of data and advances it past them. The product fits an
    /// int because Read has matched the total to the file's length.
    /// </summary>
    static T[] ReadArray<T>(ref ReadOnlySpan<byte> data, int count) where T : unmanaged
    {
        var length = count * Unsafe.SizeOf<T>();
        var values = MemoryMarshal.Cast<byte, T>(data[..length]).ToArray();
        data = data[length..];
        return values;
    }
}
