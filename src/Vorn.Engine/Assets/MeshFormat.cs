using System.Buffers;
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

    internal static Mesh Read(AssetInput input)
    {
        // Only for as long as it takes to part it: meshes come by the hundred.
        var buffer = ArrayPool<byte>.Shared.Rent(input.Length);
        try
        {
            var data = buffer.AsSpan(0, input.Length);
            input.Read(0, data);
            return Read(data);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    static Mesh Read(ReadOnlySpan<byte> data)
    {
        var counts = Take<int>(ref data, 7);
        var lengths = Take<int>(ref data, counts[6]);
        var mesh = new Mesh
        {
            Vertices = Take<Vector3>(ref data, counts[0]),
            Normals = Take<Vector3>(ref data, counts[1]),
            Uv = Take<Vector2>(ref data, counts[2]),
            Uv2 = Take<Vector2>(ref data, counts[3]),
            Colors = Take<Color32>(ref data, counts[4]),
            Weights = Take<BoneWeight>(ref data, counts[5]),
        };
        foreach (var length in lengths) mesh.Submeshes.Add(Take<int>(ref data, length));
        Check(mesh);
        mesh.Changed();
        return mesh;
    }

    static void Check(Mesh mesh)
    {
        var count = mesh.Vertices.Length;
        Array[] others = [mesh.Normals, mesh.Uv, mesh.Uv2, mesh.Colors, mesh.Weights];
        if (Array.Exists(others, other => other.Length != 0 && other.Length != count))
        {
            throw new InvalidDataException("its arrays differ in length");
        }
        foreach (var triangles in mesh.Submeshes)
        {
            if (triangles.Length % 3 != 0 || triangles.AsSpan().ContainsAnyExceptInRange(0, count - 1))
            {
                throw new InvalidDataException("its triangles name vertices that it doesn't have");
            }
        }
    }

    static void Put<T>(Stream data, ReadOnlySpan<T> values) where T : unmanaged => data.Write(MemoryMarshal.AsBytes(values));

    static T[] Take<T>(ref ReadOnlySpan<byte> data, int count) where T : unmanaged
    {
        if (count < 0 || count > data.Length / Unsafe.SizeOf<T>()) throw new InvalidDataException("its data ends too soon");
        var length = count * Unsafe.SizeOf<T>();
        var values = MemoryMarshal.Cast<byte, T>(data[..length]).ToArray();
        data = data[length..];
        return values;
    }
}
