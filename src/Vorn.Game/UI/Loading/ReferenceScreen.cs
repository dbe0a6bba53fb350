using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Maps the loading screens' 720 x 1280 design coordinates to the actual screen. Y is measured from the screen's center, so
/// that related elements stay together on taller screens.
/// </summary>
readonly record struct ReferenceScreen(float Width, float Height, float ScaleX, float ScaleY)
{
    const float screenWidth = 720;
    const float screenHeight = 1280;

    public static ReferenceScreen Whole => Below(0);

    public static ReferenceScreen BelowBanner => Below(Config.bannerHeight);

    public float CenterX => Width / 2;
    public float CenterY => Height / 2;

    public Rect ToScreenRect(float left, float fromCenter, float width, float height) =>
        new(left * ScaleX, CenterY + (fromCenter * ScaleY), width * ScaleX, height * ScaleY);

    public int FontSize(int size) => (int)(size * ScaleX);

    static ReferenceScreen Below(int banner)
    {
        var screen = App.Current.Screen;
        return new ReferenceScreen(
            screen.Width, screen.Height, screen.Width / screenWidth, (screen.Height - banner) / screenHeight);
    }
}
