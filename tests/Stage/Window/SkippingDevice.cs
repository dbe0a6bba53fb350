using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>
/// Passes only some frames on to a real device. Software rendering takes several times as long as all the rest of a frame.
/// </summary>
sealed class SkippingDevice(IGraphicsDevice device) : IGraphicsDevice
{
    /// <summary>Change it only between frames.</summary>
    public bool IsSkipping { get; set; }

    public bool IsSoftware => device.IsSoftware;

    public AntiAliasing AntiAliasing => device.AntiAliasing;

    bool IGraphicsDevice.IsCovered { get => device.IsCovered; set => device.IsCovered = value; }

    bool IGraphicsDevice.IsIncomplete => device.IsIncomplete;

    public void Dispose() => device.Dispose();

    // Begin and Present draw next to nothing, and they must still clear targets and free resources.
    void IGraphicsDevice.Begin(in View view) => device.Begin(view);

    void IGraphicsDevice.Present(RenderTexture frame) => device.Present(frame);

    void IGraphicsDevice.ReadPixels(RenderTexture source, in PixelArea area, Span<byte> pixels) =>
        device.ReadPixels(source, area, pixels);

    void IGraphicsDevice.Draw(in MeshDraw draw)
    {
        if (!IsSkipping) device.Draw(draw);
    }

    void IGraphicsDevice.Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<BatchDraw> draws)
    {
        if (!IsSkipping) device.Draw(vertices, triangles, draws);
    }

    void IGraphicsDevice.Blit(RenderTexture destination, in Surface surface)
    {
        if (!IsSkipping) device.Blit(destination, surface);
    }

    void IGraphicsDevice.Resolve(RenderTexture source, RenderTexture destination)
    {
        if (!IsSkipping) device.Resolve(source, destination);
    }
}
