namespace Vorn.Engine;

/// <summary>Shows any texture, also one that cameras draw into.</summary>
public class RawImage : Graphic
{
    Texture? texture;
    Rect uv = new(0, 0, 1, 1);

    [Saved]
    public Texture? Texture { get => texture; set => Change(ref texture, value); }

    /// <summary>The part of the texture that is shown, as shares from its lower left corner.</summary>
    [Saved]
    public Rect Uv { get => uv; set => Change(ref uv, value); }

    public override Texture? MainTexture => texture;

    protected override void Populate(Geometry into)
    {
        if (Color.A > 0) into.AddQuad(Transform.Rect!.Area, uv, Color);
    }
}
