using System.Numerics;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>Draws the emoji of its parent <see cref="InlineText"/>, which supplies the mesh.</summary>
public sealed class SpriteGraphic : MeshGraphic
{
    /// <summary>The emoji atlas.</summary>
    public Texture? texture { get; private set; }

    public override Texture? MainTexture => texture;

    /// <param name="mesh">Null draws nothing.</param>
    public void SetMesh(Mesh? mesh) => Mesh = mesh;

    /// <summary>Requests the atlas. Before the emoji table has loaded this finds nothing; OnEnabled tries again.</summary>
    public void PrepareAtlas()
    {
        if (!texture.Exists()) UITextureResFactory.Instance.OrderSpriteRes(GetSpriteFullName(), 0, GetImageCallback);
    }

    public string GetSpriteFullName() => InlineManager.Instance.GetPreSpriteFullName();

    public void GetImageCallback(uint resIndex, SpriteRes sp2)
    {
        texture = sp2.Value?.Texture;
        MarkMaterialDirty();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PrepareAtlas();
    }
}

/// <summary>The graphic and mesh that draw a text's emoji.</summary>
/// <param name="_Mesh">Owned by the text.</param>
public sealed record SpriteGraphicInfo(SpriteGraphic _SpriteGraphic, Mesh _Mesh);

/// <summary>Vertex and index buffers for a text's emoji. The buffers only grow; unused quads are degenerate.</summary>
public sealed class MeshInfo
{
    public Vector3[] _Vertices { get; private set; } = [];
    public Vector2[] _UV { get; private set; } = [];
    public int[] _Triangles { get; private set; } = [];

    internal int Count => _Vertices.Length / 4;

    public void Alloc(int count)
    {
        _Vertices = new Vector3[count * 4];
        _UV = new Vector2[count * 4];
        _Triangles = new int[count * 6];
        for (var i = 0; i < count; i++)
        {
            ReadOnlySpan<int> corners = [i * 4, (i * 4) + 1, (i * 4) + 2, i * 4, (i * 4) + 2, (i * 4) + 3];
            corners.CopyTo(_Triangles.AsSpan(i * 6));
        }
    }

    public void Clear() => Array.Clear(_Vertices);
}
