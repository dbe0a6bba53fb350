using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// How the reference screen of 720 x 1280 pixels, for which all panels are made, fits onto this one. Screens that are much
/// wider or taller lend it only a part of themselves.
/// </summary>
/// <param name="Width">Of the part that is used, in pixels.</param>
/// <param name="Height">Of the part that is used, in pixels.</param>
/// <param name="Factor">Screen pixels for one of the reference screen.</param>
readonly record struct ScreenFit(float Width, float Height, float Factor)
{
    /// <summary>How far another shape may be from that of the reference screen to count as the same.</summary>
    const float Tolerance = 0.1f;

    /// <summary>How much of what is left over counts all the same.</summary>
    const float ShareOfRest = 0.01f;

    /// <param name="banner">Pixels at the top that a camera notch takes.</param>
    public static ScreenFit Of(int screenWidth, int screenHeight, int banner)
    {
        float width = screenWidth, height = screenHeight - banner;
        var excess = (height / width) - UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        if (excess <= -Tolerance) width = height / UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        else if (excess >= Tolerance) height = width * UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        var factor = (height + ((screenHeight - height) * ShareOfRest)) / UIRoot.STANDARD_HEIGHT;
        return new ScreenFit(width, height, factor);
    }
}

/// <summary>The fit that is in force.</summary>
sealed class CurrentFit
{
    public ScreenFit Now { get; set; } = ScreenFit.Of(App.Current.Screen.Width, App.Current.Screen.Height, banner: 0);
}
