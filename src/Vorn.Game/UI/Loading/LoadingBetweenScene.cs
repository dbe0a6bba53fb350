/*
 * Simulates progress by dividing the time since creation by the duration of the previous load.
 * OnCreated loads the textures, computes the layout once and picks the first tip; OnUpdate then
 * advances the time and changes tips, and OnGui draws the result. SetProgress keeps the bar and
 * the percentage text in step.
 */
using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A loading screen component for a dedicated loading scene. Its bar fills over the duration of the previous load, regardless
/// of actual progress.
/// </summary>
public sealed class LoadingBetweenScene : Component
{
    const int fontSize = 20;

    /// <summary>Seconds for which each tip is shown.</summary>
    const float TipTime = 5;

    readonly GuiStyle txtStyle = new() { Anchor = TextAnchor.MiddleCenter };
    LoadingBar bar = null!;
    Texture2D? tempTexture, defaultTexture, logImg;
    Rect bgRect, rectText, rectTip, rectLog;
    /// <summary>
    /// Never null, since ChangeTip replaces a missing tip with an empty string.
    /// </summary>
    string gameTip = "";
    /// <summary>
    /// Despite its name, loadedPercent counts elapsed seconds; dividing it by lastTime gives the
    /// fraction.
    /// </summary>
    float loadedPercent, lastTime, lastTipTime;

    internal string progressText { get; private set; } = "0%";

    protected override void OnCreated()
    {
        var screen = ReferenceScreen.Whole;
        LoadingResources.FindNextBackground(out tempTexture);
        if (tempTexture == null) defaultTexture = LoadingResources.FindTexture(ResourcesPath.defaultTexture);
        logImg = LoadingResources.FindTexture(ResourcesPath.logImg);
        txtStyle.Font = LoadingResources.FindFont();
        txtStyle.Size = screen.FontSize(fontSize);
        bar = new LoadingBar();
        bar.UpdateLayout(screen);
        bgRect = new Rect(0, 0, screen.Width, screen.Height);
        rectText = screen.ToScreenRect(342, 430, 60, 60);
        rectTip = screen.ToScreenRect(110, 540, 500, 28);
        rectLog = screen.ToScreenRect(30, 535, 660, 42);
        // Without a positive previous duration, one second is used, which also keeps the division
        // in OnUpdate from having a zero divisor.
        lastTime = LoadFactoryManager.Instance.LastTime is > 0 and var time ? time : 1;
        ChangeTip();
        SetProgress(0);
    }

    protected override void OnUpdate()
    {
        if (App.Clock.Time - lastTipTime > TipTime) ChangeTip();
        loadedPercent += App.Clock.Delta;
        // With a previous load of 4 seconds, 1 second gives 0.25 and the text "25.00%". Past 4
        // seconds the bar stays full.
        SetProgress(loadedPercent / lastTime);
    }

    protected override void OnGui()
    {
        var gui = App.Gui;
        gui.DrawTexture(bgRect, tempTexture.Exists() ? tempTexture : defaultTexture, crop: true);
        if (!bar.HasTextures) return;
        bar.Draw(gui);
        gui.DrawTexture(rectLog, logImg);
        gui.Label(rectText, progressText, txtStyle);
        gui.Label(rectTip, gameTip, txtStyle);
        bar.DrawGlow(gui);
    }

    protected override void OnDestroyed()
    {
        // Don't destroy this texture: the preloaded bundle owns it.
        tempTexture = null;
        defaultTexture?.Destroy();
        logImg?.Destroy();
        bar.Unload();
    }

    void ChangeTip()
    {
        lastTipTime = App.Clock.Time;
        gameTip = LoadingResources.RandomTip() ?? "";
    }

    void SetProgress(float progress)
    {
        bar.Set(progress);
        // Reads the value back from the bar, which caps it at 1, so the text stops at 100.00%. The
        // quotes make the percent sign literal; unquoted, it would multiply by 100 again.
        progressText = (bar.Progress * 100).ToString("0.00'%'", CultureInfo.InvariantCulture);
    }
}
