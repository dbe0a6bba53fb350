/*
 * Keeps the dialog's whole state in a message and a click handler, where a null message means
 * closed. Open sets both from a tip type, Draw shows them in each GUI pass and runs the handler on
 * a click, and Close clears them. UpdateLayout must run before the first Draw, or the rectangles
 * are empty.
 */
using Vorn.Core;
using Vorn.Engine;
using static Vorn.UI.LoadingView;

namespace Vorn.UI;

/// <summary>The loading screen's dialog: a message and one button.</summary>
sealed class LoadingDialog
{
    readonly Texture2D? tipBgImg = LoadingResources.FindTexture(ResourcesPath.tipbg);
    readonly Texture2D? sureBgImg = LoadingResources.FindTexture(ResourcesPath.surebg);
    Rect rectTipBg, rectSureBg, rectSureTip, rectTipTitle, rectTipContent;
    BaseDelegate? onFinish;
    bool isRetry;

    /// <summary>
    /// Exposed so that the loading screen can set the font, size and wrapping together with its own
    /// text.
    /// </summary>
    public GuiStyle txtStyle { get; } = new() { Anchor = TextAnchor.MiddleCenter, LineSpacing = 1.3f };

    /// <summary>Null while the dialog is closed.</summary>
    public string? tipContent { get; private set; }

    /// <summary>A tip type without a message closes the dialog.</summary>
    /// <param name="onClick">If null, the button doesn't close the dialog.</param>
    public void Open(ELoadTipType tipType, BaseDelegate? onClick)
    {
        // The message is looked up once here, while the title and button label are looked up at
        // each draw.
        tipContent = MessageOf(tipType);
        onFinish = onClick;
        // Only changes the button's label to the reconnect text; the click is handled in the same
        // way.
        isRetry = tipType is ELoadTipType.PhpFile or ELoadTipType.ForcePhpFile;
    }

    public void Close()
    {
        tipContent = null;
        onFinish = null;
    }

    public void UpdateLayout(ReferenceScreen screen)
    {
        rectTipBg = screen.ToScreenRect(120, -177, 500, 312);
        rectSureBg = screen.ToScreenRect(295, 84, 150, 40);
        rectSureTip = screen.ToScreenRect(317, 70, 100, 60);
        rectTipTitle = screen.ToScreenRect(317, -189, 100, 60);
        rectTipContent = screen.ToScreenRect(160, -160, 420, 250);
    }

    public void Draw(Gui gui)
    {
        if (tipContent == null) return;
        MainUpdate.Instance.HideConnectTip();
        gui.DrawTexture(rectTipBg, tipBgImg);
        gui.Label(rectTipContent, tipContent, txtStyle);
        gui.Label(rectTipTitle, GameTips.Tip_Title, txtStyle);
        // The button is drawn before its label so that the text lies on top, and the click is
        // acted on only after both are drawn.
        var clicked = gui.Button(rectSureBg, sureBgImg);
        gui.Label(rectSureTip, isRetry ? GameTips.ReconnectBtnTxt : GameTips.Sure_Title, txtStyle);
        // Without a handler a click is ignored and the dialog stays open.
        if (!clicked || onFinish is not { } action) return;
        // Closing comes first because the handler may open another dialog, which a later Close
        // would wipe out. The handler is already held in a local, as Close clears the field.
        Close();
        action();
    }

    public void Unload()
    {
        tipBgImg?.Destroy();
        sureBgImg?.Destroy();
    }

    /// <summary>
    /// Null means that the type has no dialog, which makes Open close one that is showing. Types
    /// not listed get the no-network message.
    /// </summary>
    static string? MessageOf(ELoadTipType tipType) => tipType switch
    {
        ELoadTipType.Memery => GameTips.Memery,
        ELoadTipType.LoadHotFail or ELoadTipType.LoadHotRepairFail => GameTips.ResHotFail,
        ELoadTipType.LoadOpInfoFail => GameTips.ResOpInfoFail,
        ELoadTipType.LoadHotInfoFail => GameTips.LoadInfoFailTip,
        ELoadTipType.PhpFile or ELoadTipType.ForcePhpFile => GameTips.PhpFile,
        ELoadTipType.ForceReaTip => GameTips.ForceResTip,
        ELoadTipType.LoadTimeout => GameTips.LoadTimeoutTip,
        ELoadTipType.NewVersion or ELoadTipType.VerifyRes or ELoadTipType.ReadyEnter or ELoadTipType.RepairRes => null,
        _ => GameTips.NoNetwork,
    };
}
