using System.Numerics;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>Draws the emoji of the text above it, which says where.</summary>
public sealed class SpriteGraphic : MeshGraphic
{
    /// <summary>The atlas of all emoji.</summary>
    public Texture? texture { get; private set; }

    public override Texture? MainTexture => texture;

    /// <param name="mesh">None shows nothing.</param>
    public void SetMesh(Mesh? mesh) => Mesh = mesh;

    /// <summary>Until the emoji are known there is none; then the next time that it is shown will do.</summary>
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

/// <summary>What a text with emoji draws them with.</summary>
/// <param name="_Mesh">The text's own.</param>
public sealed record SpriteGraphicInfo(SpriteGraphic _SpriteGraphic, Mesh _Mesh);

/// <summary>The corners and triangles of a text's emoji. It only grows; places that are left over show nothing.</summary>
public sealed class MeshInfo
{
    public Vector3[] _Vertices { get; private set; } = [];
    public Vector2[] _UV { get; private set; } = [];
    public int[] _Triangles { get; private set; } = [];

    internal int Count => _Vertices.Length / 4;

    public void Alloc(int count)
    {
        (_Vertices, _UV, _Triangles) = (new Vector3[count * 4], new Vector2[count * 4], new int[count * 6]);
        for (var i = 0; i < count; i++)
        {
            ReadOnlySpan<int> corners = [i * 4, (i * 4) + 1, (i * 4) + 2, i * 4, (i * 4) + 2, (i * 4) + 3];
            corners.CopyTo(_Triangles.AsSpan(i * 6));
        }
    }

    public void Clear() => Array.Clear(_Vertices);
}
