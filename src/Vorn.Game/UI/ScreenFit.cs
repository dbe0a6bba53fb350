using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Maps the 720 x 1280 reference resolution, for which all panels are authored, to the actual screen. On a much wider or taller
/// screen the UI uses only part of the area.
/// </summary>
/// <param name="Width">Width of the used area in pixels.</param>
/// <param name="Height">Height of the used area in pixels.</param>
/// <param name="Factor">Screen pixels per reference pixel.</param>
readonly record struct ScreenFit(float Width, float Height, float Factor)
{
    /// <summary>Aspect ratios within this distance of the reference ratio use the whole screen.</summary>
    const float AspectTolerance = 0.1f;

    /// <summary>Fraction of the unused screen height that still counts towards the scale factor.</summary>
    const float UnusedHeightWeight = 0.01f;

    /// <param name="banner">Height of the display notch in pixels.</param>
    public static ScreenFit Of(int screenWidth, int screenHeight, int banner)
    {
        float width = screenWidth, height = screenHeight - banner;
        var excess = (height / width) - UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        if (excess <= -AspectTolerance) width = height / UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        else if (excess >= AspectTolerance) height = width * UIRoot.STANDARD_HEIGHT_WIDTH_RATE;
        var factor = (height + ((screenHeight - height) * UnusedHeightWeight)) / UIRoot.STANDARD_HEIGHT;
        return new ScreenFit(width, height, factor);
    }
}

/// <summary>Holds the active <see cref="ScreenFit"/>.</summary>
sealed class CurrentFit
{
    public ScreenFit Value { get; set; } = ScreenFit.Of(App.Current.Screen.Width, App.Current.Screen.Height, banner: 0);
}
