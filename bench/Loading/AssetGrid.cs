using System.Numerics;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>Draws the most recently loaded assets in a grid. Drawing all of them would take longer than a frame.</summary>
sealed class AssetGrid
{
    const int Slots = 64, Columns = 8;

    readonly SceneObject[] slots = new SceneObject[Slots];
    readonly App app;
    readonly Mesh quad = new()
    {
        Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX, new Vector3(1, 1, 0)],
        Uv = [Vector2.Zero, Vector2.UnitY, Vector2.UnitX, Vector2.One],
        Submeshes = { new[] { 0, 1, 2, 2, 1, 3 } },
    };

    public AssetGrid(App app)
    {
        this.app = app;
        quad.RecalculateNormals();
        app.World.Create("camera").Add<Camera>();
        app.World.Create("light").Add<DirectionalLight>();
    }

    public int Count { get; private set; }

    /// <summary>Shows the mesh, or the texture on a quad.</summary>
    public void Add(Mesh? mesh, Texture? texture)
    {
        ref var slot = ref slots[Count % Slots];
        slot?.Destroy();
        slot = app.World.Create("asset");
        slot.Transform.Position = new Vector3((Count % Columns) - (Columns / 2), (Count % Slots / Columns) - (Columns / 2), 12);
        var material = new Material(app.RenderPipeline.Shaders.Find(ShaderLibrary.Diffuse)!) { MainTexture = texture };
        var renderer = slot.Add<MeshRenderer>();
        renderer.Mesh = mesh ?? quad;
        renderer.SharedMaterial = material;
        Count++;
    }
}
