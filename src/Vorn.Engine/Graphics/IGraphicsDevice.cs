using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Draws what the renderer tells it to, in that order, on the main thread. It keeps copies of the assets that it draws and
/// brings them up to date when their stamps have changed.
/// </summary>
public interface IGraphicsDevice : IDisposable
{
    /// <summary>What follows is seen through this view, until the next one begins.</summary>
    internal void Begin(in View view);

    internal void Draw(in MeshDraw draw);

    /// <summary>Flat pictures whose corners are in the world's space already.</summary>
    /// <param name="triangles">Three vertex numbers each.</param>
    internal void Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<FlatDraw> draws);

    /// <summary>Covers the whole destination; the surface's main texture is the source.</summary>
    internal void Cover(RenderTexture destination, in Surface surface);

    /// <summary>Takes pixels, four bytes each, from the lower left corner of the area upwards.</summary>
    internal void Read(RenderTexture source, in PixelArea area, Span<byte> pixels);

    /// <summary>Scales the finished picture into the window, which then shows it.</summary>
    internal void Present(RenderTexture picture);
}

/// <summary>Whole pixels, from the lower left corner.</summary>
readonly record struct PixelArea(int X, int Y, int Width, int Height);

/// <summary>What is drawn into, how that is cleared, and from where the world is seen.</summary>
/// <param name="Camera">Null for what no camera shows.</param>
/// <param name="Color">Null leaves the colours there.</param>
/// <param name="ClearDepth">The stencil too.</param>
readonly record struct View(
    RenderTexture Target, PixelArea Area, Camera? Camera, Color? Color, bool ClearDepth, ViewValues Values, GlobalValues Globals);

/// <summary>What all shaders are told about a view, laid out as they read it.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct ViewValues
{
    public Matrix4x4 WorldToClip { get; init; }
    public Matrix4x4 WorldToCamera { get; init; }

    /// <summary>W: game seconds.</summary>
    public Vector4 CameraPosition { get; init; }
    public Vector4 LightDirection { get; init; }
    public Vector4 LightColor { get; init; }
    public Vector4 Ambient { get; init; }

    /// <summary>Width, height, and one by each.</summary>
    public Vector4 TargetSize { get; init; }
}

/// <summary>How triangles are coloured.</summary>
/// <param name="MainTexture">Stands in for that of the values, unless it is null.</param>
readonly record struct Surface(ShaderPass Pass, MaterialValues Values, Texture? MainTexture = null);

/// <param name="Layer">The one that its object lies on.</param>
/// <param name="Lit">The directional light reaches it.</param>
readonly record struct MeshDraw(Mesh Mesh, int Submesh, Matrix4x4 ToWorld, Surface Surface, Layers Layer, bool Lit);

/// <param name="Start">The first of the vertex numbers that it draws.</param>
readonly record struct FlatDraw(Surface Surface, int Start, int Length);
