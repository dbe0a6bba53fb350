namespace Vorn.Engine;

/// <summary>Draws any texture, including a render texture.</summary>
public class RawImage : Graphic
{
    Texture? texture;
    Rect uv = new(0, 0, 1, 1);

    [Saved]
    public Texture? Texture { get => texture; set => Change(ref texture, value); }

    /// <summary>The normalized part of the texture to draw, origin at the lower left.</summary>
    [Saved]
    public Rect Uv { get => uv; set => Change(ref uv, value); }

    public override Texture? MainTexture => texture;

    protected override void Populate(Geometry into)
    {
        if (Color.A > 0) into.AddQuad(Transform.Rect!.Area, uv, Color);
    }
}
