/*
 * Holds the colours shared by the sheets and UI helpers, converted once from Color32 to Color.
 * Nothing here reads the palette file, so a colour changed there must be changed here too. Ink is
 * also the colour that PutText gives every text.
 */
using Vorn.Engine;

namespace Vorn.Gallery;

/// <summary>The colours of world/Content/palette.gpl.</summary>
static class Palette
{
    public static readonly Color Ink = new Color32(38, 49, 58);
    public static readonly Color WetInk = new Color32(93, 108, 114);
    public static readonly Color Paper = new Color32(244, 236, 219);
    public static readonly Color WornPaper = new Color32(226, 211, 180);
    public static readonly Color Cinnabar = new Color32(181, 67, 47);
    public static readonly Color Gold = new Color32(214, 162, 64);
    public static readonly Color Jade = new Color32(74, 130, 113);
    public static readonly Color LightJade = new Color32(168, 203, 183);
    public static readonly Color Porcelain = new Color32(83, 126, 158);
    public static readonly Color LightPorcelain = new Color32(186, 210, 220);
}
