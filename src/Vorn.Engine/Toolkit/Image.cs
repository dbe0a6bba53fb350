namespace Vorn.Engine;

public enum ImageType
{
    /// <summary>The sprite fills the node.</summary>
    Simple,

    /// <summary>Nine-slice: the borders keep their size and the centre is stretched.</summary>
    Sliced,

    /// <summary>The borders keep their size and the centre is tiled from the lower left.</summary>
    Tiled,

    /// <summary>Only a fraction of the sprite is drawn, as in a progress bar.</summary>
    Filled,
}

/// <summary>How a filled image grows. Each member lists the meanings of FillOrigin, starting from 0.</summary>
public enum FillMethod
{
    /// <summary>Origins: left, right.</summary>
    Horizontal,

    /// <summary>Origins: bottom, top.</summary>
    Vertical,

    /// <summary>Sweeps around a corner. Origins: lower left, upper left, upper right, lower right.</summary>
    Radial90,

    /// <summary>Sweeps around the middle of an edge. Origins: bottom, left, top, right.</summary>
    Radial180,

    /// <summary>Sweeps around the centre. Origins: bottom, right, top, left.</summary>
    Radial360,
}

/// <summary>Draws a sprite, or a solid rectangle if the sprite is null.</summary>
public class Image : Graphic
{
    Sprite? sprite;
    ImageType type;
    FillMethod fillMethod;
    int fillOrigin;
    float fillAmount = 1;
    bool fillClockwise = true, fillCenter = true;

    [Saved]
    public Sprite? Sprite { get => sprite; set => Change(ref sprite, value); }

    [Saved]
    public ImageType ImageType { get => type; set => Change(ref type, value); }

    [Saved]
    public FillMethod FillMethod { get => fillMethod; set => Change(ref fillMethod, value); }

    /// <summary>Where the fill starts; see <see cref="Engine.FillMethod"/>.</summary>
    [Saved]
    public int FillOrigin { get => fillOrigin; set => Change(ref fillOrigin, value); }

    /// <summary>The visible fraction of a filled image, from 0 to 1.</summary>
    [Saved]
    public float FillAmount { get => fillAmount; set => Change(ref fillAmount, Math.Clamp(value, 0, 1)); }

    /// <summary>Sweep direction of the radial fill methods.</summary>
    [Saved]
    public bool FillClockwise { get => fillClockwise; set => Change(ref fillClockwise, value); }

    /// <summary>If false, a sliced or tiled image draws only its borders.</summary>
    [Saved]
    public bool FillCenter { get => fillCenter; set => Change(ref fillCenter, value); }

    public override Texture? MainTexture => sprite?.Texture;

    /// <summary>Resizes the node to the sprite's size in pixels.</summary>
    public void SetNativeSize()
    {
        if (sprite == null) return;
        var rect = Transform.Rect!;
        rect.SetWidth(sprite.Area.Width);
        rect.SetHeight(sprite.Area.Height);
    }

    protected override void Populate(Geometry into)
    {
        if (Color.A <= 0) return;
        var area = Transform.Rect!.Area;
        if (type == ImageType.Filled)
        {
            new ImageFill(area, UvOf(sprite), Color).Add(into, fillMethod, fillOrigin, fillAmount, fillClockwise);
        }
        else if (type == ImageType.Simple || sprite == null)
        {
            into.AddQuad(area, UvOf(sprite), Color);
        }
        else
        {
            ImageGrid.Add(into, area, sprite, Color, type == ImageType.Tiled, fillCenter);
        }
    }

    static Rect UvOf(Sprite? sprite)
    {
        if (sprite == null) return new Rect(0, 0, 1, 1);
        var (area, texture) = (sprite.Area, sprite.Texture);
        return new Rect(
            area.X / texture.Width, area.Y / texture.Height, area.Width / texture.Width, area.Height / texture.Height);
    }
}
