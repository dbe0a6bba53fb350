using System.Numerics;
using System.Runtime.InteropServices;
using Vorn.Engine;

namespace Vorn.Packing;

static class ProceduralImage
{
    /// <param name="colorAt">Takes the centre of a texel, from 0 to 1 with y upwards.</param>
    public static ImageData Paint(int size, Func<Vector2, Color> colorAt)
    {
        var pixels = new byte[size * size * 4];
        var texels = MemoryMarshal.Cast<byte, Color32>(pixels.AsSpan());
        for (var i = 0; i < texels.Length; i++)
        {
            texels[i] = (Color32)colorAt(new Vector2((i % size) + 0.5f, (i / size) + 0.5f) / size);
        }
        return new ImageData(size, size, pixels);
    }
}
