/*
 * Describes a layer drawn as a ribbon along a path that is already read. Each stroke setting
 * replaces the ribbon by a changed copy, other keywords go on to the base class, and
 * RendererMembers writes out the final ribbon.
 */
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A layer of brush strokes along a path.</summary>
sealed class StrokeLayer(EmitterSyntax emitter, Ribbon ribbon, Palette palette) : EffectLayer(emitter)
{
    /// <summary>
    /// Part of the material's id, such as "fx/mat/stroke6", so strokes with equal counts can share
    /// a material.
    /// </summary>
    int bristles = 6;

    /// <summary>
    /// Built anew on each access, so it reflects the settings only if read after them.
    /// </summary>
    public override EffectMaterial Material => new("shader/fx_stroke", IsInFront) { Bristles = bristles };

    protected override string RendererType => nameof(RibbonRenderer);

    public override bool Read(string keyword, WordReader words)
    {
        switch (keyword)
        {
            case "width": ribbon = ribbon with { Width = words.Positive() }; break;
            case "head": ribbon = ribbon with { Head = words.Curve() }; break;
            case "tail": ribbon = ribbon with { Tail = words.Curve() }; break;
            case "taper": ribbon = ribbon with { Taper = words.Curve() }; break;
            case "wet": ribbon = ribbon with { ColorAlong = words.AlphaKeys() }; break;
            case "paint": ribbon = ribbon with { ColorsAcross = AtLeastTwo(words.Colors(palette)) }; break;
            case "streaks": ribbon = ribbon with { Tiling = words.Positive() }; break;
            case "segments": ribbon = ribbon with { Segments = words.Integer(1, 256) }; break;
            case "bristles": bristles = words.Integer(1, 64); break;
            default: return base.Read(keyword, words);
        }
        return true;
    }

    protected override JsonObject RendererMembers() => new() { ["ribbon"] = AssetJson.Of(ribbon) };

    /// <summary>
    /// Repeats a single colour, so "paint" with one colour gives the ribbon two equal ones.
    /// </summary>
    static Color[] AtLeastTwo(Color[] colors) => colors is [var only] ? [only, only] : colors;
}
