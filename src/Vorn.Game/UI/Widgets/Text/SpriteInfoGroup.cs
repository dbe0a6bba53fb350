using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The sprites of an emoji: a single sprite, or its animation frames.</summary>
public sealed class SpriteInfoGroup
{
    /// <summary>The name that identifies the emoji in texts.</summary>
    public string tag { get; init; } = "";

    public List<SpriteInfor> listSpriteInfor { get; init; } = [];

    /// <summary>As a multiple of the line height.</summary>
    public float height { get; init; } = 1;

    /// <summary>In half-width characters.</summary>
    public float width { get; init; } = 1;

    public float size { get; init; } = 24;
}

/// <param name="id">Index in the group.</param>
/// <param name="uv">Corner UVs, clockwise from the upper left.</param>
public sealed class SpriteInfor(int id, Sprite sprite, Vector2[] uv) // sic
{
    public int ID { get; } = id;
    public string name => sprite.Name;
    public string tag => sprite.Name;
    public Sprite sprite { get; } = sprite;
    public Vector2[] uv { get; } = uv;
    public Vector2 pivot => sprite.Pivot;

    /// <summary>In texture pixels.</summary>
    public Rect rect => sprite.Area;
}

/// <summary>A serialized set of emoji.</summary>
public sealed class SpriteAsset
{
    public int ID;
    public bool _IsStatic;
    public Texture? texSource;
    public List<SpriteInfoGroup> listSpriteGroup = [];
}
