using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>One image in the card atlas. Its (0, 0) is a card's anchor, and one unit is the card's size.</summary>
sealed class CardImage
{
    const float MaskPixelsPerUnit = 48;

    readonly Lazy<ImageData> mask;

    public CardImage(Brushwork brushwork)
    {
        Brushwork = brushwork;
        mask = new(() =>
        {
            var size = Vector2.Round((brushwork.Max - brushwork.Min) * MaskPixelsPerUnit) + Vector2.One;
            var origin = -brushwork.Min * MaskPixelsPerUnit;
            return Brushwork.Render((int)size.X, (int)size.Y, canvas => brushwork.Draw(canvas, origin, MaskPixelsPerUnit));
        });
    }

    public Brushwork Brushwork { get; }

    public float PixelsPerUnit { get; set; } = 256;

    /// <summary>How far the wind bends a card, in radians.</summary>
    public float Sway { get; set; }

    /// <summary>The fraction of the scene's fog that a card takes.</summary>
    public float Fog { get; set; } = 1;

    /// <summary>How far the painted thing reaches towards the camera, in units. It hides branches in that reach.</summary>
    public float Depth { get; set; }

    public bool CastsShadow { get; set; }

    /// <summary>The texture coordinates of the painted area.</summary>
    public (Vector2 Min, Vector2 Max) Uv { get; set; }

    public float OpacityAt(Vector2 point)
    {
        var (pixel, image) = ((point - Brushwork.Min) * MaskPixelsPerUnit, mask.Value);
        if (pixel.X < 0 || pixel.Y < 0 || pixel.X >= image.Width || pixel.Y >= image.Height) return 0;
        return image.Pixels[((((int)pixel.Y * image.Width) + (int)pixel.X) * 4) + 3] / 255f;
    }
}
