/*
 * Shows a scrolling landscape through a round mask, with a second mask inside it that magnifies
 * what lies beneath. Build nests the lens in the gate, so the gate clips the lens and its ring.
 * OnUpdate moves the lens to the mouse during a drag, then derives all positions and texture areas
 * from lensCenter and the clock.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Nested masks: a landscape in a round gate, and a draggable magnifying lens that the gate clips.</summary>
sealed class MaskSheet : Sheet
{
    const float Size = 560, LensSize = 180, RingSize = 216, Zoom = 2, StartU = 0.2f, ScrollPerSecond = 0.01f;

    // The texture has a 2:1 aspect ratio, so a square shows half of its width.
    static readonly Vector2 VisibleUvSize = new(0.5f, 1);

    static readonly Vector2 CaptionPosition = new(418, 352);

    RawImage landscape = null!, enlarged = null!;
    Transform lens = null!, ring = null!, name = null!;

    // Relative to the gate's lower left corner.
    Vector2 lensCenter = new(490, 440);

    public override void Build(Transform area)
    {
        var gate = area.PutImage("gate", new Rect(30, 240, Size, Size), Art.Sprite("gate")).Transform;
        gate.Object.Add<Mask>();
        landscape = PutLandscape(gate, Size);
        lens = gate.PutImage("lens", new Rect(0, 0, LensSize, LensSize), Art.Sprite("moon")).Transform;
        lens.Object.Add<Mask>();
        enlarged = PutLandscape(lens, LensSize);
        enlarged.Color = new Color(1, 0.86f, 0.62f);
        var text = lens.PutText(new Rect(0, 0, 140, 70), 64, "远山");
        text.Style = FontStyle.Bold;
        name = text.Transform;
        // A child of the gate and not of the lens, whose mask would cut off this larger ring.
        ring = gate.PutImage("ring", new Rect(0, 0, RingSize, RingSize), Art.Sprite("ring")).Transform;

        area.Put("frame", new Rect(0, 210, 620, 620)).Object.Add<RawImage>().Texture = Art.Find<Texture2D>("gate_frame");
        area.PutText(new Rect(0, 130, 620, 40), 24, "镜在门中，山在镜中", TextAnchor.MiddleCenter);
    }

    protected override void OnUpdate()
    {
        var input = App.Input;
        if (input.MouseHeld && Bounds.Contains(input.MousePosition))
        {
            var position = lens.Parent!.ToLocalPoint(new Vector3(input.MousePosition, 0)).Xy();
            // The centre may reach the gate's edge but not leave its square.
            lensCenter = Vector2.Clamp(position, Vector2.Zero, new Vector2(Size));
        }
        var corner = lensCenter - new Vector2(LensSize / 2);
        lens.Rect!.Position = corner;
        ring.Rect!.Position = lensCenter - new Vector2(RingSize / 2);
        // Subtracting the lens's corner cancels its movement, so the caption stays put in the gate
        // and the lens passes over it. At the start the corner is (400, 350) and the caption sits
        // at (18, 2).
        name.Rect!.Position = CaptionPosition - corner;

        landscape.Uv = new Rect((StartU + (App.Clock.Time * ScrollPerSecond)) % 1, 0, VisibleUvSize.X, VisibleUvSize.Y);
        // The lens's share of the gate, halved by the zoom: 0.5 * 180 / 560 / 2 is about 0.08
        // across.
        var lensUvSize = VisibleUvSize * LensSize / Size / Zoom;
        // Uses the landscape's area as just updated, so the lens's centre shows the same point as
        // the picture beneath it.
        var from = landscape.Uv.At(lensCenter / Size) - (lensUvSize / 2);
        enlarged.Uv = Rect.Between(from, from + lensUvSize);
    }

    static RawImage PutLandscape(Transform parent, float size)
    {
        var image = parent.Put("landscape", new Rect(0, 0, size, size)).Object.Add<RawImage>();
        image.Texture = Art.Find<Texture2D>("landscape");
        return image;
    }
}
