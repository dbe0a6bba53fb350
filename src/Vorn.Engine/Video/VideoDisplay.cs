using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws a player's current frame as large as it fits in the rectangle, keeping its aspect ratio.</summary>
public sealed class VideoDisplay : RawImage
{
    public VideoPlayer? Player { get; set; }

    protected internal override void OnLateUpdate() => Texture = Player.Exists() ? Player.Texture : null;

    protected override void Populate(Geometry into)
    {
        if (Texture == null) return;
        var area = Transform.Rect!.Area;
        var frame = new Vector2(Texture.Width, Texture.Height);
        var half = frame * Math.Min(area.Size.X / frame.X, area.Size.Y / frame.Y) / 2;
        var centre = area.At(new Vector2(0.5f));
        into.AddQuad(Rect.Between(centre - half, centre + half), Uv, Color);
    }
}
