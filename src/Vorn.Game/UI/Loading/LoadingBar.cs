using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The loading screens' progress bar, with a blinking glow at its leading edge.</summary>
sealed class LoadingBar
{
    const float progressWidth = 540;

    /// <summary>The glow is hidden for one frame out of this many.</summary>
    const int BlinkFrames = 9;

    readonly Texture2D? loadingBg = LoadingResources.FindTexture(ResourcesPath.LoadingBg);
    readonly Texture2D? loadingImg = LoadingResources.FindTexture(ResourcesPath.loadingImg);
    readonly Texture2D? effectImg = LoadingResources.FindTexture(ResourcesPath.effectImg);
    Rect rectBgProgress, rectProgress, rectEffect;
    float scale;

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>False if the fill texture is missing, in which case the bar should not be drawn.</summary>
    public bool HasTextures => loadingImg.Exists();

    public void UpdateLayout(ReferenceScreen screen)
    {
        scale = screen.ScaleX;
        rectBgProgress = screen.ToScreenRect(30, 470, 660, 42);
        rectProgress = screen.ToScreenRect(87, 482, progressWidth, 14);
        rectEffect = screen.ToScreenRect(30, 390, 291, 196);
        Set(Progress);
    }

    public void Set(float progress)
    {
        Progress = Math.Min(progress, 1);
        var width = progressWidth * scale * Progress;
        rectProgress = rectProgress with { Width = width };
        rectEffect = rectEffect with { X = width - (60 * scale) };
    }

    public void Draw(Gui gui)
    {
        gui.DrawTexture(rectBgProgress, loadingBg);
        gui.DrawTexture(rectProgress, loadingImg);
    }

    /// <summary>Separate from <see cref="Draw"/> because the glow is drawn on top of the labels.</summary>
    public void DrawGlow(Gui gui)
    {
        if (Progress is > 0 and < 1 && App.Current.Clock.Frame % BlinkFrames != 0) gui.DrawTexture(rectEffect, effectImg);
    }

    public void Unload()
    {
        loadingBg?.Destroy();
        loadingImg?.Destroy();
        effectImg?.Destroy();
    }
}
