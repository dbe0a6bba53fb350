using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Opens a window in the scenery that hides the player. The scenery's shaders cut it behind a keyword, because it costs 4% of
/// the valley's frame under software rendering.
/// </summary>
sealed class SceneryWindow
{
    public const string Keyword = "SEE_THROUGH";

    /// <summary>In metres.</summary>
    const float FullRadius = 1.3f;

    const float SecondsToOpen = 0.2f;

    float radius;
    bool wasCovered;

    /// <summary>Call every frame.</summary>
    /// <param name="isCovered">
    /// True behind the loading screen, where the window is open: compiling its shaders would delay a later frame by up to 0.5 s.
    /// </param>
    public void Update(bool isPlayerHidden, bool isCovered)
    {
        var isOpen = isPlayerHidden || isCovered;
        var step = isCovered || wasCovered ? FullRadius : App.Current.Clock.Delta * FullRadius / SecondsToOpen;
        var next = Math.Clamp(radius + (isOpen ? step : -step), 0, FullRadius);
        wasCovered = isCovered;
        if (next == radius) return;
        radius = next;
        var globals = App.Current.RenderPipeline.Globals;
        globals.SetFloat("_WindowRadius", radius);
        globals.SetKeyword(Keyword, radius > 0);
    }
}
