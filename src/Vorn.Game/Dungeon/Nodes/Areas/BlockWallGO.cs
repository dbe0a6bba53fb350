using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The visible form of a wall: an upright strip whose ends fade out. It owns its mesh and its material.</summary>
public sealed class BlockWallGO
{
    const float fadeDis = 0.2f;

    readonly SceneObject go = App.Current.World.Create("BlockWall");
    readonly MeshRenderer renderer;
    readonly Mesh mesh;
    readonly int transparent;
    Material? blockWallMat;

    /// <summary>The preloaded original of <see cref="blockWallMat"/>, which is not owned.</summary>
    Material? oldMat;

    /// <param name="transparent">Non-zero makes the strip invisible.</param>
    public BlockWallGO(float width, float height, int transparent)
    {
        this.transparent = transparent;
        renderer = go.Add<MeshRenderer>();
        renderer.Mesh = mesh = CreateStrip(width, height);
        CopyMaterial();
    }

    public void SetPos(Vector3 p)
    {
        if (go.Exists()) go.Transform.Position = p;
    }

    /// <param name="d">The wall's normal, as x and z.</param>
    public void SetDir(Vector2 d)
    {
        if (go.Exists()) go.Transform.Rotation = Rotation.Look(d.AtHeight(0));
    }

    public void SetTintAlpha(float alpha) => blockWallMat?.SetColor("_TintColor", new Color(1, 1, 1, alpha));

    public void Destroy()
    {
        mesh.Destroy();
        blockWallMat?.Destroy();
        if (go.Exists()) go.Destroy();
    }

    /// <summary>A change of language reloads the preloaded assets, and the copy loses its shader and texture.</summary>
    internal void Update()
    {
        if (oldMat != null && !oldMat.Exists()) CopyMaterial();
    }

    void CopyMaterial()
    {
        blockWallMat?.Destroy();
        oldMat = ResourcesHelper.Load("blockwall/blockwallMat") as Material;
        renderer.SharedMaterial = blockWallMat = oldMat != null ? new Material(oldMat) : null;
        SetTintAlpha(transparent == 0 ? 1 : 0);
    }

    /// <summary>Four columns of a bottom and a top vertex. The texture is square, and repeats along the strip.</summary>
    static Mesh CreateStrip(float width, float height)
    {
        float[] columns = [0, fadeDis, width - fadeDis, width];
        var uvs = columns.SelectMany(x => new Vector2[] { new(x / height, 0), new(x / height, 1) }).ToArray();
        Color32 clear = new(255, 255, 255, 0), solid = new(255, 255, 255, 255);
        return new Mesh
        {
            Name = "block wall",
            Vertices = Array.ConvertAll(uvs, uv => new Vector3((uv.X * height) - (width / 2), uv.Y * height, 0)),
            Uv = uvs,
            Colors = [clear, clear, solid, solid, solid, solid, clear, clear],
            Submeshes = { new[] { 0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4, 4, 5, 6, 6, 5, 7 } },
        };
    }
}
