using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

/// <summary>A stage of 100 x 200 pixels with one camera at the origin, and the draws that its last frame made.</summary>
sealed class Studio : IDisposable
{
    public Studio()
    {
        Stage = new Stage(100, 200);
        Camera = World.Create("camera").Add<Camera>();
    }

    public Stage Stage { get; }
    public World World => Stage.World;
    public Renderer Renderer => Stage.App.Renderer;
    public Camera Camera { get; }

    /// <summary>One triangle, a unit wide and high, around the origin.</summary>
    public Mesh Triangle { get; } = MakeTriangle();

    /// <summary>Steps a frame.</summary>
    public IReadOnlyList<RecordedDraw> Draw()
    {
        Stage.Step();
        return ((RecordingDevice)Renderer.Device).Draws;
    }

    /// <summary>The names of the drawn materials' main textures in their order.</summary>
    public string Order() => string.Join(' ', Draw().Select(draw => draw.MainTexture?.Name ?? "none"));

    /// <summary>A triangle in front of the camera; what it draws is known by its texture's name.</summary>
    public MeshRenderer Add(string name, float distance, string shader = ShaderLibrary.Diffuse)
    {
        var shown = World.Create(name).Add<MeshRenderer>();
        (shown.Mesh, shown.SharedMaterial) = (Triangle, MakeMaterial(name, shader));
        shown.Transform.Position = new Vector3(0, 0, distance);
        return shown;
    }

    public Material MakeMaterial(string texture, string shader = ShaderLibrary.Diffuse) =>
        new(Renderer.Shaders.Find(shader)!) { MainTexture = new Texture2D(1, 1) { Name = texture } };

    public void Dispose() => Stage.Dispose();

    static Mesh MakeTriangle()
    {
        var mesh = new Mesh
        {
            Vertices = [new(-0.5f, -0.5f, 0), new(0, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Submeshes = { new[] { 0, 1, 2 } },
        };
        mesh.Changed();
        return mesh;
    }
}
