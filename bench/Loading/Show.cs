using System.Numerics;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>Has the newest things before a camera. All at once would take the driver longer than a frame.</summary>
sealed class Show
{
    const int Places = 64, Columns = 8;

    readonly SceneObject[] shown = new SceneObject[Places];
    readonly App app;
    readonly Mesh card = new()
    {
        Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX, new Vector3(1, 1, 0)],
        Uv = [Vector2.Zero, Vector2.UnitY, Vector2.UnitX, Vector2.One],
        Submeshes = { new[] { 0, 1, 2, 2, 1, 3 } },
    };

    public Show(App app)
    {
        this.app = app;
        card.RecalculateNormals();
        app.World.Create("camera").Add<Camera>();
        app.World.Create("light").Add<DirectionalLight>();
    }

    public int Count { get; private set; }

    /// <summary>A mesh by itself, or a texture on a card.</summary>
    public void Add(Mesh? mesh, Texture? texture)
    {
        ref var place = ref shown[Count % Places];
        place?.Destroy();
        place = app.World.Create("thing");
        place.Transform.Position = new Vector3((Count % Columns) - (Columns / 2), (Count % Places / Columns) - (Columns / 2), 12);
        var material = new Material(app.Renderer.Shaders.Find(ShaderLibrary.Diffuse)!) { MainTexture = texture };
        var renderer = place.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (mesh ?? card, material);
        Count++;
    }
}
