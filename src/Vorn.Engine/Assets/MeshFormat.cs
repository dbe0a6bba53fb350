using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// A mesh in a bundle: seven 32-bit counts (vertices, normals, uv, uv2, colours, weights, submeshes), the lengths of the
/// submeshes, then all arrays as they lie in memory, little-endian.
/// </summary>
public static class MeshFormat
{
    const int Counts = 7;

    public static byte[] Write(Mesh mesh)
    {
        using var data = new MemoryStream();
        Span<int> counts =
        [
            mesh.Vertices.Length, mesh.Normals.Length, mesh.Uv.Length, mesh.Uv2.Length, mesh.Colors.Length, mesh.Weights.Length,
            mesh.Submeshes.Count,
        ];
        Put<int>(data, counts);
        foreach (var triangles in mesh.Submeshes) Put<int>(data, [triangles.Length]);
        Put<Vector3>(data, mesh.Vertices);
        Put<Vector3>(data, mesh.Normals);
        Put<Vector2>(data, mesh.Uv);
        Put<Vector2>(data, mesh.Uv2);
        Put<Color32>(data, mesh.Colors);
        Put<BoneWeight>(data, mesh.Weights);
        foreach (var triangles in mesh.Submeshes) Put<int>(data, triangles);
        return data.ToArray();
    }

    /// <summary>The counts are checked now; the arrays, which may be long, are read on another thread.</summary>
    internal static Mesh Read(AssetInput input)
    {
        var head = MemoryMarshal.Cast<byte, int>(input.Read(0, Counts * sizeof(int)).AsSpan());
        if (head.ContainsAnyExceptInRange(0, input.Length)) throw new InvalidDataException("its counts make no sense");
        var vertices = head[0];
        foreach (var count in head[1..^1])
        {
            if (count != 0 && count != vertices) throw new InvalidDataException("its arrays differ in length");
        }
        var triangles = MemoryMarshal.Cast<byte, int>(input.Read(Counts * sizeof(int), head[^1] * sizeof(int)).AsSpan());
        var isWhole = !triangles.ContainsAnyExceptInRange(0, input.Length) && LengthOf(head, triangles) == input.Length;
        if (!isWhole) throw new InvalidDataException("its data ends too soon");
        var (log, name) = (input.App.Log, input.Name);
        return Mesh.Loading(input.ReadLater(0, input.Length, data => ReadOrEmpty(data, log, name)));
    }

    static long LengthOf(ReadOnlySpan<int> counts, ReadOnlySpan<int> triangles)
    {
        ReadOnlySpan<int> sizes =
        [
            Unsafe.SizeOf<Vector3>(), Unsafe.SizeOf<Vector3>(), Unsafe.SizeOf<Vector2>(), Unsafe.SizeOf<Vector2>(),
            Unsafe.SizeOf<Color32>(), Unsafe.SizeOf<BoneWeight>(), sizeof(int),
        ];
        var length = (long)Counts * sizeof(int);
        for (var i = 0; i < Counts; i++) length += (long)counts[i] * sizes[i];
        foreach (var count in triangles) length += (long)count * sizeof(int);
        return length;
    }

    static MeshArrays ReadOrEmpty(ReadOnlySpan<byte> data, Log log, string name)
    {
        var counts = Take<int>(ref data, Counts);
        var lengths = Take<int>(ref data, counts[^1]);
        var mesh = new MeshArrays
        {
            Vertices = Take<Vector3>(ref data, counts[0]),
            Normals = Take<Vector3>(ref data, counts[1]),
            Uv = Take<Vector2>(ref data, counts[2]),
            Uv2 = Take<Vector2>(ref data, counts[3]),
            Colors = Take<Color32>(ref data, counts[4]),
            Weights = Take<BoneWeight>(ref data, counts[5]),
        };
        foreach (var length in lengths)
        {
            var triangles = Take<int>(ref data, length);
            if (triangles.Length % 3 != 0 || triangles.AsSpan().ContainsAnyExceptInRange(0, counts[0] - 1))
            {
                log.Error($"Mesh '{name}' is broken: its triangles name vertices that it doesn't have.");
                return new MeshArrays();
            }
            mesh.Submeshes.Add(triangles);
        }
        mesh.FindBounds();
        return mesh;
    }

    static void Put<T>(Stream data, ReadOnlySpan<T> values) where T : unmanaged => data.Write(MemoryMarshal.AsBytes(values));

    static T[] Take<T>(ref ReadOnlySpan<byte> data, int count) where T : unmanaged
    {
        var length = count * Unsafe.SizeOf<T>();
        var values = MemoryMarshal.Cast<byte, T>(data[..length]).ToArray();
        data = data[length..];
        return values;
    }
}
