/*
 * Each GUI pass reads the current request from MsgBoxManager, draws a dimmed screen, the box and
 * one or two buttons, and hands a chosen result back to the manager. The view keeps no request of
 * its own, so replaced content appears in the next pass. MsgBoxManager.Open adds the component for
 * each box it opens, even if the panel then draws it.
 */
using Vorn.Core;
using Vorn.Engine;
using static Vorn.UI.MsgBoxManager;

namespace Vorn.UI;

/// <summary>Draws the message box on top of all other UI with the immediate GUI, while no panel can be seen.</summary>
sealed class MsgBoxView : Component
{
    /// <summary>The text ids of the panel's button labels.</summary>
    const int ConfirmText = 5012, CancelText = 5013;

    readonly Texture2D? box = LoadingResources.FindTexture(ResourcesPath.tipbg);
    readonly Texture2D? button = LoadingResources.FindTexture(ResourcesPath.surebg);
    readonly GuiStyle shade = new() { Fill = Color.Black.WithAlpha(0.45f) };
    readonly GuiStyle text = new() { Anchor = TextAnchor.MiddleCenter, Wrap = true, LineSpacing = 1.3f };

    protected override void OnGui()
    {
        if (MsgBoxManager.Instance is not { Request: { } request, UsesImmediateGui: true }) return;
        var (gui, screen) = (App.Gui, ReferenceScreen.Whole);
        gui.Depth = -1;
        text.Size = screen.FontSize(22);
        int? result = null;
        var (fullScreen, area) = (new Rect(0, 0, screen.Width, screen.Height), screen.ToScreenRect(110, -177, 500, 312));
        // Provisional: a button pressed further down overwrites this result.
        if (gui.BlockTouches(fullScreen)) result = Closed;
        gui.Label(fullScreen, "", shade);
        gui.BlockTouches(area);
        gui.DrawTexture(area, box);
        gui.Label(screen.ToScreenRect(110, -175, 500, 36), request.title ?? "", text);
        gui.Label(screen.ToScreenRect(150, -125, 420, 200), request.content ?? "", text);
        var two = request.buttonCount == 2;
        // A single button is centred in the box, as 285 + 150 / 2 = 110 + 500 / 2 = 360; two leave
        // 60 free at either side.
        var (confirm, cancel) = (screen.ToScreenRect(two ? 170 : 285, 84, 150, 40), screen.ToScreenRect(400, 84, 150, 40));
        if (Button(confirm, request.okBtnText, ConfirmText, GameTips.Sure_Title)) result = Confirmed;
        if (two && Button(cancel, request.cancelBtnText, CancelText, "取消")) result = Cancelled;
        // Comes after all drawing, because closing clears the manager's request and the callback
        // may open another box.
        if (result is { } chosen) MsgBoxManager.Instance.CloseWithResult(chosen);
    }

    protected override void OnDestroyed()
    {
        // Either texture is null if it was not found.
        box?.Destroy();
        button?.Destroy();
    }

    /// <param name="builtIn">The default label until the text table has loaded.</param>
    bool Button(Rect area, string? label, int defaultLabel, string builtIn)
    {
        if (string.IsNullOrEmpty(label)) label = TextTable.GetTextByID(defaultLabel);
        var pressed = App.Gui.Button(area, button);
        App.Gui.Label(area, string.IsNullOrEmpty(label) ? builtIn : label, text);
        return pressed;
    }
}
