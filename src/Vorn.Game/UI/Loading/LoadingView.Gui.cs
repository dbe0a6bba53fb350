/*
 * Runs the loading screen from its GUI pass: OnGui advances the progress, then draws the
 * background, the content for the current view type and finally the dialog on top. The bar holds
 * the displayed progress, and HotTip reads it back to choose the status text, so Advance has to
 * come before drawing. RefreshScreenSetting supplies the rectangles that the drawing methods use.
 * Once the screen stops running, OnGui disables the component, but not in the frame recorded in
 * hiddenFrame.
 */
using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

// Draws the loading screen. Each immediate GUI pass also advances the progress bar.
public sealed partial class LoadingView
{
    const int fontSize = 20;

    /// <summary>Seconds for which each tip is shown.</summary>
    const float TipTime = 5;

    /// <summary>The fraction by which the bar can advance per GUI pass during a scene load.</summary>
    const float BarStep = 0.1f;

    /// <summary>Tips with more characters than this are word-wrapped.</summary>
    const int LineLength = 30;

    readonly LoadingBar bar = new();
    readonly LoadingBackground background = new();
    readonly Texture2D? tipBgImg = LoadingResources.FindTexture(ResourcesPath.tipbg);
    readonly Texture2D? sureBgImg = LoadingResources.FindTexture(ResourcesPath.surebg);
    readonly GuiStyle txtStyle = new() { Anchor = TextAnchor.MiddleCenter, LineSpacing = 1.3f };
    readonly GuiStyle loadingTxtStyle = new() { Anchor = TextAnchor.MiddleCenter };
    readonly GuiStyle versionStyleLeft = new() { Size = fontSize, Anchor = TextAnchor.MiddleLeft };
    readonly GuiStyle versionStyleRight = new() { Size = fontSize, Anchor = TextAnchor.MiddleRight };
    Rect rectText, rectTextTip, rectCurVersion, rectTargetVersion;
    Rect rectTipBg, rectSureBg, rectSureTip, rectTipTitle, rectTipContent;

    /// <summary>The status text below the bar.</summary>
    internal string StatusText => viewType == ViewType.Hot ? HotTip() : gameTip;

    /// <summary>Recomputes the layout from the screen size and banner height.</summary>
    public void RefreshScreenSetting()
    {
        var screen = ReferenceScreen.BelowBanner;
        // Only these two styles scale with the screen; the version labels keep the size they were
        // created with.
        txtStyle.Size = loadingTxtStyle.Size = screen.FontSize(fontSize);
        background.UpdateLayout(screen);
        // Also reapplies the current progress, so the bar keeps its fill when the layout changes.
        bar.UpdateLayout(screen);
        rectText = screen.ToScreenRect(342, 430, 60, 60);
        rectTextTip = screen.ToScreenRect(120, 535, 500, 28);
        // The left edge is fixed at 10 pixels instead of following the scaled layout.
        rectCurVersion = screen.ToScreenRect(0, 580, 60, 60) with { X = 10 };
        rectTargetVersion = screen.ToScreenRect(650, 580, 60, 60);
        rectTipBg = screen.ToScreenRect(120, -177, 500, 312);
        rectSureBg = screen.ToScreenRect(295, 84, 150, 40);
        rectSureTip = screen.ToScreenRect(317, 70, 100, 60);
        rectTipTitle = screen.ToScreenRect(317, -189, 100, 60);
        rectTipContent = screen.ToScreenRect(160, -160, 420, 250);
    }

    protected override void OnGui()
    {
        if (IsRunning)
        {
            // Progress and the timeout check stop as soon as the screen is no longer running, even
            // if it is still drawn.
            Advance();
        }
        else if (App.Clock.Frame != hiddenFrame)
        {
            // In the frame equal to hiddenFrame this branch is skipped and the screen is drawn
            // once more, so that it doesn't vanish before that frame ends.
            Enabled = false;
            return;
        }
        background.Draw(App.Gui);
        DrawContent();
        if (bShowTip) DrawDialog();
    }

    void Advance()
    {
        if (viewType == ViewType.Hot)
        {
            // Downloads show their progress as it is, without the stepping used for scene loads.
            UpdateEffecProgress(targetProgress);
        }
        else if (showingProgress != targetProgress)
        {
            // With a target of 0.25 the bar shows 0.1, 0.2 and then 0.25. Taking the minimum lands
            // exactly on the target, which ends the stepping, and a lower target is reached at
            // once.
            showingProgress = Math.Min(showingProgress + BarStep, targetProgress);
            UpdateEffecProgress(showingProgress);
        }
        // A timeout of zero or less turns this check off. An open dialog also holds it back, so
        // the timeout message doesn't replace one that the player hasn't answered.
        if (!bShowTip && Config.LoadingTimeoutTime > 0 && App.Clock.Time - showLoadingTime >= Config.LoadingTimeoutTime)
        {
            ShowTip(ELoadTipType.LoadTimeout, GiveUpLoading);
        }
    }

    void DrawContent()
    {
        switch (viewType)
        {
            case ViewType.Hot: DrawHot(); break;
            case ViewType.Normal: DrawNormal(); break;
            default:
                gameTip = GameTips.WaitingNetwork;
                App.Gui.Label(rectTextTip, gameTip, loadingTxtStyle);
                break;
        }
    }

    void DrawHot()
    {
        var gui = App.Gui;
        // Hides only the bar and the size text; the status text and version labels below are drawn
        // regardless.
        if (bResUpdate && isShowProgress)
        {
            bar.Draw(gui);
            bar.DrawGlow(gui);
            gui.Label(rectText, progressHotText, loadingTxtStyle);
        }
        gui.Label(rectTextTip, StatusText, loadingTxtStyle);
        if (Config.version == "") return;
        gui.Label(rectCurVersion, Version(GameTips.Cur_version, Config.version), versionStyleLeft);
        // The target version appears only if the current one is known too, because an empty
        // current version has already ended the method.
        if (Config.targetVersion == "") return;
        gui.Label(rectTargetVersion, Version(GameTips.Target_Version, Config.targetVersion), versionStyleRight);
    }

    /// <summary>
    /// The order of the tests matters: unpacking wins over everything, then the bar's progress
    /// decides. The later tests are for a full bar, as the bar caps its progress at 1. For example,
    /// at 1 with bResUpdate and bFinish both set, loadTipType VerifyRes gives the verifying text
    /// and an unlisted type gives DealRes.
    /// </summary>
    string HotTip()
    {
        if (loadObb) return GameTips.DealRes;
        if (bar.Progress == 0) return GameTips.Loading_Req;
        if (bar.Progress is > 0 and < 1) return GameTips.Loading_Update;
        if (!bResUpdate) return GameTips.New_Version_Tip;
        if (!bFinish) return GameTips.Loading_Finish;
        return loadTipType switch
        {
            ELoadTipType.RepairRes or ELoadTipType.LoadHotRepairFail => GameTips.RepairRes,
            ELoadTipType.ReadyEnter => GameTips.Loading_Finish,
            ELoadTipType.VerifyRes => GameTips.VerifyRes,
            _ => GameTips.DealRes,
        };
    }

    /// <summary>
    /// The label is a format string: {0} is the version and {1} the package version code. The
    /// built-in labels use only {0}, and the unused argument is ignored.
    /// </summary>
    static string Version(string label, string version) =>
        string.Format(CultureInfo.InvariantCulture, label, version, Config.pkgVersionCode);

    void DrawNormal()
    {
        if (App.Clock.Time - lastTipTime > TipTime)
        {
            lastTipTime = App.Clock.Time;
            // A null or empty tip is replaced with the fixed loading text, so the line below the
            // bar isn't left without a message.
            gameTip = LoadingResources.RandomTip() is { Length: > 0 } tip ? tip : GameTips.ResLoadTip;
            // Wrapping is switched on for the dialog's style as well, and a later short tip
            // doesn't switch it off here.
            if (gameTip.Length > LineLength) txtStyle.Wrap = loadingTxtStyle.Wrap = true;
        }
        // Without the fill texture, or with progress hidden, the tip is not drawn either and only
        // the background remains.
        if (!bar.HasTextures || !isShowProgress) return;
        bar.Draw(App.Gui);
        App.Gui.Label(rectTextTip, gameTip, loadingTxtStyle);
        bar.DrawGlow(App.Gui);
    }

    void DrawDialog()
    {
        MainUpdate.Instance.HideConnectTip();
        var gui = App.Gui;
        gui.DrawTexture(rectTipBg, tipBgImg);
        gui.Label(rectTipContent, tipContent, txtStyle);
        gui.Label(rectTipTitle, GameTips.Tip_Title, txtStyle);
        var clicked = gui.Button(rectSureBg, sureBgImg);
        var isRetry = loadTipType is ELoadTipType.PhpFile or ELoadTipType.ForcePhpFile;
        gui.Label(rectSureTip, isRetry ? GameTips.ReconnectBtnTxt : GameTips.Sure_Title, txtStyle);
        // A dialog without a handler ignores the click and stays open.
        if (!clicked || onFinish == null) return;
        // Cleared before the call, so that a handler can show another tip without having it hidden
        // again on return.
        bShowTip = false;
        onFinish();
    }

    void UpdateFont()
    {
        // Null is valid here and selects the engine's default font for all four styles.
        var font = LoadingResources.FindFont();
        txtStyle.Font = loadingTxtStyle.Font = versionStyleLeft.Font = versionStyleRight.Font = font;
    }

    /// <summary>
    /// The font is not destroyed, because the loading screens share one cached instance for the
    /// whole run.
    /// </summary>
    void UnloadTextures()
    {
        background.Unload();
        bar.Unload();
        tipBgImg?.Destroy();
        sureBgImg?.Destroy();
    }
}
