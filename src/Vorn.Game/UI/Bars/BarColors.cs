using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The vertical gradient of a bar's fill.</summary>
readonly record struct BarColors(Color Top, Color Main, Color Down)
{
    public BarColors(Color flat) : this(flat, flat, flat) { }

    /// <summary>Call in every refresh: a bar ignores values until its material has loaded.</summary>
    public void Fill(ImageView? bar, double value, double max)
    {
        bar?.SetLerpFrontColor(Top, Main, Down);
        bar?.SetPercentSize(Fraction(value, max));
    }

    public static float Fraction(double value, double max) => max > 0 ? (float)(value / max) : 0;
}
