using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>A 100 x 200 pixel stage with one camera at the origin. Records the draw calls of the last frame.</summary>
sealed class RenderStage : IDisposable
{
    public RenderStage()
    {
        Stage = new Stage(100, 200);
        Camera = World.Create("camera").Add<Camera>();
    }

    public Stage Stage { get; }
    public World World => Stage.World;
    public RenderPipeline Pipeline => Stage.App.RenderPipeline;
    public Camera Camera { get; }

    /// <summary>One unit wide and high, centred on the origin.</summary>
    public Mesh Triangle { get; } = MakeTriangle();

    /// <summary>Steps one frame and returns its draw calls.</summary>
    public IReadOnlyList<RecordedDraw> Draw()
    {
        Stage.Step();
        return ((RecordingDevice)Pipeline.Device).Draws;
    }

    /// <summary>Steps one frame and returns the main texture name of each draw call, in order.</summary>
    public string DrawOrder() => string.Join(' ', Draw().Select(draw => draw.MainTexture?.Name ?? "none"));

    /// <summary>Adds a triangle in front of the camera. Its texture gets the given name, to identify the draw call.</summary>
    public MeshRenderer Add(string name, float distance, string shader = ShaderLibrary.Diffuse)
    {
        var meshRenderer = World.Create(name).Add<MeshRenderer>();
        meshRenderer.Mesh = Triangle;
        meshRenderer.SharedMaterial = MakeMaterial(name, shader);
        meshRenderer.Transform.Position = new Vector3(0, 0, distance);
        return meshRenderer;
    }

    public Material MakeMaterial(string texture, string shader = ShaderLibrary.Diffuse) =>
        new(Pipeline.Shaders.Find(shader)!) { MainTexture = new Texture2D(1, 1) { Name = texture } };

    public void Dispose() => Stage.Dispose();

    static Mesh MakeTriangle()
    {
        var mesh = new Mesh
        {
            Vertices = [new(-0.5f, -0.5f, 0), new(0, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Submeshes = { new[] { 0, 1, 2 } },
        };
        mesh.MarkChanged();
        return mesh;
    }
}
