using System.Collections.Immutable;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The key frames of a cast number. Each curve takes the fraction of a phase; offsets are in screen pixels.</summary>
static class FlyNumCurves
{
    /// <summary>Time keys are steps on a time line of this length.</summary>
    const float ANI_LAST_TIME = 40;

    const float MinScale = 0.1f;

    /// <summary>The horizontal part of the screen in which a number starts: the outer quarters, or the middle half.</summary>
    public enum Band
    {
        Left = 1,
        Middle,
        Right,
    }

    // "X" tables hold time keys, and "Y" tables the values at those keys.
    static readonly ImmutableArray<float> SCALE_X_ARRAY = [0, 20, 30, 40];
    static readonly ImmutableArray<float> SCALE_Y_ARRAY = [3, 2, 1.8f, 1.5f];
    static readonly ImmutableArray<float> ALPHA_X_ARRAY = [0, 20, 30, 40];
    static readonly ImmutableArray<float> ALPHA_Y_ARRAY = [1, 1, 1, 0.3f];
    static readonly ImmutableArray<float> POS_X_ARRAY = [0, 10, 15, 20, 40, 40];
    static readonly ImmutableArray<float> POS_Y_ARRAY = POS_X_ARRAY;
    static readonly ImmutableArray<float> POSY_Y_ARRAY = [0, 10, 20, 25, 35, 45, 55, 65, 65];
    static readonly ImmutableArray<float> POSX_Y_ARRAY_1 = [-65, -40, -10, 20, 40, 60];
    static readonly ImmutableArray<float> POSX_Y_ARRAY_2 = [0, -10, -20, -30, -40, -90];
    static readonly ImmutableArray<float> POSX_Y_ARRAY_3 = [-30, -40, -50, -70, -240, -350];

    public static Band BandOf(float x, float screenWidth) =>
        x < screenWidth / 4 ? Band.Left : x >= screenWidth * 3 / 4 ? Band.Right : Band.Middle;

    public static Vector2 Offset(float percent, Band band)
    {
        var across = band switch
        {
            Band.Left => POSX_Y_ARRAY_1,
            Band.Right => POSX_Y_ARRAY_3,
            _ => POSX_Y_ARRAY_2,
        };
        return new Vector2(
            GetValueByPercent(percent, POS_X_ARRAY, across, across[^1]),
            GetValueByPercent(percent, POS_Y_ARRAY, POSY_Y_ARRAY, POSY_Y_ARRAY[^1]));
    }

    public static float Scale(float percent) => Math.Max(GetValueByPercent(percent, SCALE_X_ARRAY, SCALE_Y_ARRAY, 1), MinScale);

    public static float Alpha(float percent) => GetValueByPercent(percent, ALPHA_X_ARRAY, ALPHA_Y_ARRAY, 0);

    /// <param name="defaultValue">The value from the last key on.</param>
    static float GetValueByPercent(
        float percent, ImmutableArray<float> xArray, ImmutableArray<float> yArray, float defaultValue)
    {
        for (var i = 0; i + 1 < xArray.Length; i++)
        {
            var (from, to) = (xArray[i] / ANI_LAST_TIME, xArray[i + 1] / ANI_LAST_TIME);
            if (from <= percent && percent < to) return Vectors.Lerp(yArray[i], yArray[i + 1], (percent - from) / (to - from));
        }
        return defaultValue;
    }
}
