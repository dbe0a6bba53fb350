/*
 * Generates the package of bundles that the loading benchmark reads. The index alone decides a
 * bundle's kind and path, so callers can find what Write has stored without a list. Write makes
 * one asset per index, a mesh or a PNG-encoded texture, and wraps it in a bundle of its own.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;

namespace Vorn.Bench;

/// <summary>Bundles typical of a map: 256 x 256 textures and meshes of 2,000 vertices.</summary>
static class SampleBundles
{
    public const int Count = 1000;

    const int TextureSize = 256, Columns = 40, Rows = 50;

    /// <summary>
    /// Every fourth bundle is a mesh, which makes 250 meshes and 750 textures.
    /// </summary>
    public static bool IsMesh(int index) => index % 4 == 0;

    /// <summary>
    /// Index 4 gives scene/mesh/4.bndl and index 5 gives scene/tex/5.bndl.
    /// </summary>
    public static string PathOf(int index) => $"scene/{(IsMesh(index) ? "mesh" : "tex")}/{index}.bndl";

    public static void Write(string package)
    {
        var codec = new SkiaImageCodec();
        // The fixed seed gives the same textures on each run. They share this generator, so their
        // order matters too.
        var random = new Random(1);
        for (var i = 0; i < Count; i++)
        {
            var path = PathOf(i);
            var bundle = new BundleWriter(Path.ChangeExtension(path, null));
            if (IsMesh(i)) bundle.Add($"{i}", "mesh", MeshFormat.Write(MakeMesh(i)));
            else bundle.Add($"{i}", "texture", MakeTexture(codec, random));
            var file = Path.Combine(package, "assets", "res", path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, bundle.ToArray());
        }
    }

    /// <summary>Smooth gradients with some noise, which compress like a painted texture.</summary>
    static byte[] MakeTexture(SkiaImageCodec codec, Random random)
    {
        var pixels = new byte[TextureSize * TextureSize * 4];
        var (a, b) = (random.NextSingle() / 20, random.NextSingle() / 20);
        for (var i = 0; i < pixels.Length; i++)
        {
            // There are four bytes to a pixel: byte 1030 is channel 2 of pixel 257, which lies at
            // (1, 1).
            var (x, y) = (i / 4 % TextureSize, i / 4 / TextureSize);
            // Stays within 28 to 228, so that with noise of up to 7 the cast to byte can't
            // overflow.
            var wave = (MathF.Sin((x * a) + (i % 4)) * MathF.Cos(y * b) * 100) + 128;
            pixels[i] = i % 4 == 3 ? byte.MaxValue : (byte)(wave + random.Next(8));
        }
        var file = codec.EncodePng(new ImageData(TextureSize, TextureSize, pixels));
        return TextureFormat.Write(TextureSize, TextureSize, TextureFilter.Linear, TextureWrap.Clamp, file);
    }

    static Mesh MakeMesh(int index)
    {
        var (vertices, triangles) = (new Vector3[Columns * Rows], new List<int>());
        for (var i = 0; i < vertices.Length; i++)
        {
            var (x, y) = (i % Columns, i / Columns);
            vertices[i] = new Vector3(x / (float)Columns, y / (float)Rows, MathF.Sin(x + y + index) / 10);
            // The last column and row start no cell, as their neighbours would lie outside the
            // grid. That leaves 39 x 49 cells.
            if (x + 1 == Columns || y + 1 == Rows) continue;
            // Two triangles fill the cell and share a diagonal: cell 0 gives 0, 40, 1 and 1, 40,
            // 41.
            triangles.AddRange([i, i + Columns, i + 1, i + 1, i + Columns, i + Columns + 1]);
        }
        var uv = vertices.Select(static vertex => new Vector2(vertex.X, vertex.Y)).ToArray();
        var mesh = new Mesh { Vertices = vertices, Uv = uv, Submeshes = { triangles.ToArray() } };
        mesh.RecalculateNormals();
        return mesh;
    }
}
