namespace Vorn.Engine;

public enum ImageType
{
    /// <summary>The sprite fills the node.</summary>
    Simple,

    /// <summary>Its borders keep their width; what is between them is stretched.</summary>
    Sliced,

    /// <summary>Its borders keep their width; what is between them is repeated from the lower left.</summary>
    Tiled,

    /// <summary>A share of it is shown.</summary>
    Filled,
}

/// <summary>How a filled image grows, and what its origins 0 to 3 stand for.</summary>
public enum FillMethod
{
    /// <summary>From the left, right.</summary>
    Horizontal,

    /// <summary>From the bottom, top.</summary>
    Vertical,

    /// <summary>Around the corner lower left, upper left, upper right, lower right.</summary>
    Radial90,

    /// <summary>Around the middle of the edge at the bottom, left, top, right.</summary>
    Radial180,

    /// <summary>Around the centre, beginning at the bottom, right, top, left.</summary>
    Radial360,
}

/// <summary>Shows a sprite, or a plain rectangle without one.</summary>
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

    /// <summary>Where it begins to fill; see <see cref="Engine.FillMethod"/>.</summary>
    [Saved]
    public int FillOrigin { get => fillOrigin; set => Change(ref fillOrigin, value); }

    /// <summary>The share of a filled image that is shown, from 0 to 1.</summary>
    [Saved]
    public float FillAmount { get => fillAmount; set => Change(ref fillAmount, Math.Clamp(value, 0, 1)); }

    /// <summary>Which way the radial methods turn.</summary>
    [Saved]
    public bool FillClockwise { get => fillClockwise; set => Change(ref fillClockwise, value); }

    /// <summary>False leaves out what is between the borders of a sliced or tiled image.</summary>
    [Saved]
    public bool FillCenter { get => fillCenter; set => Change(ref fillCenter, value); }

    public override Texture? MainTexture => sprite?.Texture;

    /// <summary>Gives the node the size of the sprite in pixels.</summary>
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
