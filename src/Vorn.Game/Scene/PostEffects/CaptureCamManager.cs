using System.Numerics;
using System.Runtime.InteropServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Takes a small, blurred screenshot of the scene without its actors, as a backdrop for a panel.</summary>
public sealed class CaptureCamManager
{
    const int Reduction = 3, BlurRange = 2;

    public static CaptureCamManager Instance => Shared.Of<CaptureCamManager>();

    /// <returns>Null without a main camera. The caller owns the texture.</returns>
    public Texture2D? GetScreenTexture()
    {
        if (CamManager.Instance.MainCam is not { } main) return null;
        var app = App.Current;
        var camera = app.World.Create("CamCapture").Add<Camera>();
        camera.CopySettings(main);
        camera.Layers = Layers.All & ~(Layers.Actor | Layers.Player | Layers.UI);
        var target = RenderTextureManager.Instance.GetTemporary(app.Screen.Width / Reduction, app.Screen.Height / Reduction, 24);
        camera.Target = target;
        camera.Enabled = false;
        camera.Render();
        var screenshot = app.RenderPipeline.ReadPixels(target);
        RenderTextureManager.Instance.ReleaseTemporary(target);
        camera.Object.Destroy();
        return BlurPixels(screenshot, BlurRange);
    }

    /// <summary>A box blur in place. A window is twice the range wide, so it reaches one pixel further back than ahead.</summary>
    public Texture2D BlurPixels(Texture2D texture, int blurRange)
    {
        var (range, width, height) = (Math.Max(1, blurRange), texture.Width, texture.Height);
        var pixels = MemoryMarshal.Cast<byte, Color32>(texture.Pixels.AsSpan());
        var original = pixels.ToArray();
        for (var i = 0; i < pixels.Length; i++)
        {
            var (row, column) = Math.DivRem(i, width);
            var (sum, count) = (Vector3.Zero, 0);
            for (var y = Math.Max(0, row - range); y < Math.Min(height, row + range); y++)
            {
                for (var x = Math.Max(0, column - range); x < Math.Min(width, column + range); x++, count++)
                {
                    var pixel = original[(y * width) + x];
                    sum += new Vector3(pixel.R, pixel.G, pixel.B);
                }
            }
            var mean = Vector3.Round(sum / count);
            pixels[i] = new Color32((byte)mean.X, (byte)mean.Y, (byte)mean.Z, 255);
        }
        texture.MarkChanged();
        return texture;
    }
}
