using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Executes the render pipeline's commands in order, on the main thread. It keeps a GPU resource for each asset it draws
/// and updates that resource when the asset changes.
/// </summary>
public interface IGraphicsDevice : IDisposable
{
    /// <summary>True if the CPU paints: vertices on the main thread, and pixels on worker threads.</summary>
    bool IsSoftware { get; }

    /// <summary>The method that the device can afford for the whole screen.</summary>
    AntiAliasing AntiAliasing { get; }

    /// <summary>While true, a frame may take longer, to upload more of what it draws.</summary>
    internal bool IsCovered { get; set; }

    /// <summary>True if the draws of this frame so far lack a mesh or texture that is still to be uploaded.</summary>
    internal bool IsIncomplete { get; }

    /// <summary>Sets the view for all draws until the next call.</summary>
    internal void Begin(in View view);

    internal void Draw(in MeshDraw draw);

    /// <summary>Draws streamed geometry, such as 2D batches and particles, whose vertices are already transformed.</summary>
    /// <param name="triangles">Three vertex indices per triangle.</param>
    internal void Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<BatchDraw> draws);

    /// <summary>Draws a quad over the whole destination, with the surface's main texture as the source.</summary>
    internal void Blit(RenderTexture destination, in Surface surface);

    /// <summary>Averages the samples of a multisampled texture into a plain one of the same size.</summary>
    internal void Resolve(RenderTexture source, RenderTexture destination);

    /// <summary>Reads back RGBA pixels, bottom row first.</summary>
    internal void ReadPixels(RenderTexture source, in PixelArea area, Span<byte> pixels);

    /// <summary>Draws the finished frame into the window, scaled to fit.</summary>
    internal void Present(RenderTexture frame);
}

/// <summary>A rectangle in whole pixels, with the origin at the lower left.</summary>
readonly record struct PixelArea(int X, int Y, int Width, int Height);

/// <summary>A render target and viewport, how to clear them, and the shader constants for drawing there.</summary>
/// <param name="Camera">Null for draws that belong to no camera.</param>
/// <param name="ClearColor">The clear colour; null keeps the colour buffer.</param>
/// <param name="ClearDepth">Clears both depth and stencil.</param>
readonly record struct View(
    RenderTexture Target, PixelArea Area, Camera? Camera, Color? ClearColor, bool ClearDepth, ViewConstants Values,
    ShaderGlobals Globals);

/// <summary>The per-view shader constants; the layout matches the shaders' uniform block.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct ViewConstants
{
    public Matrix4x4 WorldToClip { get; init; }
    public Matrix4x4 WorldToCamera { get; init; }

    /// <summary>W holds <see cref="Clock.ShaderTime"/>.</summary>
    public Vector4 CameraPosition { get; init; }

    /// <summary>W is 1 if there is a light, else 0.</summary>
    public Vector4 LightDirection { get; init; }
    public Vector4 LightColor { get; init; }
    public Vector4 Ambient { get; init; }

    /// <summary>Width, height, 1 / width, 1 / height.</summary>
    public Vector4 TargetSize { get; init; }
}

/// <summary>The shader pass and material values of a draw.</summary>
/// <param name="MainTexture">If not null, overrides the material's main texture.</param>
readonly record struct Surface(ShaderPass Pass, MaterialValues Values, Texture? MainTexture = null);

/// <param name="Lit">True if the directional light affects the draw.</param>
readonly record struct Lighting(bool Lit, Lightmap Lightmap, Vector4 LightmapScaleOffset);

/// <param name="Bones">Null for a mesh that is not skinned.</param>
/// <param name="IsDistant">Takes the submesh from <see cref="Mesh.DistantSubmeshes"/>.</param>
readonly record struct MeshDraw(
    Mesh Mesh, int Submesh, Matrix4x4 ToWorld, Surface Surface, Layers Layer, Lighting Lighting, BonePalette? Bones,
    bool IsDistant);

/// <param name="Start">The offset of the draw's first index.</param>
readonly record struct BatchDraw(Surface Surface, int Start, int Length);
