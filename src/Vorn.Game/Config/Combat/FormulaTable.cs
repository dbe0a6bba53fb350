namespace Vorn.Core;

/// <summary>The way of a body that was knocked into the air, by its speed and the seconds since.</summary>
public static class FormulaTable
{
    /// <summary>Metres above where it was. It isn't stopped by the ground.</summary>
    public static float FindKnockYFormula(float v, float t) => (v * t) + (-10 * t * t);

    public static float FindKnockXFormula(float v, float t) => v * 0.1f * t;
}
