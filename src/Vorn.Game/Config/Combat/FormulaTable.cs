namespace Vorn.Core;

/// <summary>The trajectory of a knocked-up actor, from its launch speed and the elapsed seconds.</summary>
public static class FormulaTable
{
    /// <summary>Metres above the launch point. Not clamped to the ground.</summary>
    public static float FindKnockYFormula(float v, float t) => (v * t) + (-10 * t * t);

    public static float FindKnockXFormula(float v, float t) => v * 0.1f * t;
}
