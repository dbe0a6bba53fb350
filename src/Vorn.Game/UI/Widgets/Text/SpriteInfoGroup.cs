using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The pictures of an emoji: one, or those that it shows in turn.</summary>
public sealed class SpriteInfoGroup
{
    /// <summary>By which texts ask for it.</summary>
    public string tag { get; init; } = "";

    public List<SpriteInfor> listSpriteInfor { get; init; } = [];

    /// <summary>As a multiple of the line's height.</summary>
    public float height { get; init; } = 1;

    /// <summary>In letters.</summary>
    public float width { get; init; } = 1;

    public float size { get; init; } = 24;
}

/// <param name="id">Its place in the group.</param>
/// <param name="uv">Its corners in the texture, clockwise from the upper left one.</param>
public sealed class SpriteInfor(int id, Sprite sprite, Vector2[] uv) // sic
{
    public int ID { get; } = id;
    public string name => sprite.Name;
    public string tag => sprite.Name;
    public Sprite sprite { get; } = sprite;
    public Vector2[] uv { get; } = uv;
    public Vector2 pivot => sprite.Pivot;

    /// <summary>In pixels of the texture.</summary>
    public Rect rect => sprite.Area;
}

/// <summary>Emoji as a stored asset.</summary>
public sealed class SpriteAsset
{
    public int ID;
    public bool _IsStatic;
    public Texture? texSource;
    public List<SpriteInfoGroup> listSpriteGroup = [];
}
