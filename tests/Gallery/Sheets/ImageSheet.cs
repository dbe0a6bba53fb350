/*
 * Demonstrates the sliced, tiled and filled ways of drawing an image. Build lays out the fixed
 * frames and the pattern once, then keeps a reference to each filled image in a list. OnUpdate
 * walks that list and gives all of them the same fraction, so the fill methods can be compared
 * side by side.
 */
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Sliced, tiled and filled images.</summary>
sealed class ImageSheet : Sheet
{
    const float SecondsToFill = 4;

    readonly List<Image> filledImages = [];

    public override void Build(Transform area)
    {
        PutFrame(area, "Sliced", "panel", new Rect(0, 830, 620, 130));
        PutFrame(area, "from\none\nsprite", "panel", new Rect(0, 600, 130, 220));
        PutFrame(area, "", "button", new Rect(140, 600, 480, 70));
        // Goes in before the frame that has no centre, so that this strip shows through the hole.
        area.PutImage("behind", new Rect(150, 690, 460, 120), null).Color = Palette.LightPorcelain;
        PutFrame(area, "without its centre", "panel", new Rect(140, 680, 480, 140)).FillCenter = false;
        area.PutImage("Tiled", new Rect(10, 340, 600, 216), Art.Sprite("lattice"), ImageType.Tiled);
        for (var i = 0; i < 5; i++) PutFilledImage(area, (FillMethod)i, 10 + (i * 122));
    }

    protected override void OnUpdate()
    {
        // Starts half full and wraps from full to empty: 0.5 at 0 s, 0 at 2 s and 0.5 again at 4
        // s.
        var fraction = (0.5f + (App.Clock.Time / SecondsToFill)) % 1;
        foreach (var blossom in filledImages) blossom.FillAmount = fraction;
    }

    static Image PutFrame(Transform area, string name, string sprite, Rect bounds)
    {
        var frame = area.PutImage(name, bounds, Art.Common(sprite), ImageType.Sliced);
        frame.Transform.PutText(frame.Transform.Rect!.Area, 20, name, TextAnchor.MiddleCenter).Color = Palette.WetInk;
        return frame;
    }

    void PutFilledImage(Transform area, FillMethod method, float x)
    {
        // The faint copy has the same bounds, so the whole shape stays visible while the fill is
        // low.
        area.PutImage("ghost", new Rect(x, 160, 112, 112), Art.Sprite("blossom")).Color = Color.White.WithAlpha(0.25f);
        var blossom = area.PutImage(method.ToString(), new Rect(x, 160, 112, 112), Art.Sprite("blossom"), ImageType.Filled);
        blossom.FillMethod = method;
        filledImages.Add(blossom);
        area.PutText(new Rect(x - 5, 120, 122, 30), 17, method.ToString(), TextAnchor.UpperCenter).Color = Palette.WetInk;
    }
}
