/*
 * Draws two independent overlays, a connecting tip that appears after a delay and a reconnect tip
 * that appears at once, each a turning image with outlined text. The show and hide methods only
 * set state and Enabled; OnGui counts the delay and draws from that state. Init has to come first,
 * because it supplies the font, the colors and the layout. Both tips share one text style and one
 * angle. A bus message can hide the text through its colors.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>An overlay with a spinner and a message, shown while connecting to the server.</summary>
public sealed class ReconnectTipView : Component
{
    const int fontSize = 26;

    /// <summary>In pixels.</summary>
    const float OutlineWidth = 3;

    readonly GuiStyle connectTxtStyle = new() { Anchor = TextAnchor.MiddleCenter, Bold = true };
    /// <summary>
    /// The view destroys both images in OnDestroyed, so nothing else may go on using them after
    /// that.
    /// </summary>
    readonly Texture2D? connectImg = LoadingResources.FindTexture(ResourcesPath.connectImg);
    readonly Texture2D? reconnectImg = LoadingResources.FindTexture(ResourcesPath.reconnectImg);
    readonly BusHandlers busHandlers;
    Rect rectConnect, rectConnectText, rectReconnect, rectReconnectText;
    Color textColor, outlineColor;
    string connectTip = "";
    short showDelay = 5, connectShowCount;
    bool isConnect, isShowProgressText = true;
    float angle;

    public ReconnectTipView() =>
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen)] };

    /// <summary>Null unless a reconnect is being shown.</summary>
    internal string? reconnectTip { get; private set; }

    /// <summary>Null unless a connection attempt has lasted for longer than its delay.</summary>
    internal string? DueConnectTip => isConnect && connectShowCount > showDelay ? connectTip : null;

    public void Init()
    {
        connectTxtStyle.Font = LoadingResources.FindFont();
        ChooseColors();
        RefreshScreenSetting();
        busHandlers.Register();
    }

    public void ShowReconnect(string tip)
    {
        reconnectTip = tip;
        angle = 0;
        Enabled = true;
    }

    /// <param name="showDelay">Immediate GUI passes before the overlay appears, so that short waits don't flicker.</param>
    public void ShowConnecting(string tip, short showDelay)
    {
        // A repeated call keeps the first tip and its count, so callers that retry cannot keep
        // postponing the overlay.
        if (isConnect) return;
        isConnect = true;
        connectTip = tip;
        angle = 0;
        this.showDelay = showDelay;
        connectShowCount = 0;
        Enabled = true;
    }

    public void HideConnectTip()
    {
        if (!Enabled && !isConnect) return;
        isConnect = false;
        Enabled = false;
    }

    public void Hide()
    {
        isConnect = false;
        reconnectTip = null;
        Enabled = false;
    }

    /// <summary>Recomputes the layout from the screen size and banner height.</summary>
    public void RefreshScreenSetting()
    {
        var screen = ReferenceScreen.BelowBanner;
        connectTxtStyle.Size = screen.FontSize(fontSize);
        // Image and text share one area, so the centered text sits in the middle of the spinner.
        // On a 1080 x 1920 screen without a banner the scale is 1.5, which gives X = 540 - 187.5 =
        // 352.5 and Y = 960 - 240 = 720.
        rectConnect = rectConnectText = ToScreenRect(-125, -160, 245, 240);
        rectReconnect = ToScreenRect(-50, -160, 92, 92);
        // The spinner above ends at -160 + 92 = -68, so this text area starts at its lower edge.
        rectReconnectText = ToScreenRect(-43, -70, 92, 92);

        // Scale both axes equally, so that the spinners keep their aspect ratio on every screen.
        Rect ToScreenRect(float x, float y, float width, float height)
        {
            var scale = screen.ScaleY;
            return new Rect(screen.CenterX + (x * scale), screen.CenterY + (y * scale), width * scale, height * scale);
        }
    }

    protected override void OnGui()
    {
        // The count stops one past the delay. With a delay of 5, passes 1 to 5 draw nothing and
        // pass 6 raises the count to 6, which makes the tip due.
        if (isConnect && connectShowCount <= showDelay) connectShowCount++;
        if (DueConnectTip is { } tip) Draw(tip, rectConnectText, connectImg, rectConnect);
        if (reconnectTip != null) Draw(reconnectTip, rectReconnectText, reconnectImg, rectReconnect);
    }

    protected override void OnDestroyed()
    {
        busHandlers.Remove();
        connectImg?.Destroy();
        reconnectImg?.Destroy();
    }

    void Draw(string text, Rect textArea, Texture2D? spinner, Rect area)
    {
        DrawOutlined(textArea, text);
        // The rotation ends with the using statement and covers the image alone, so the text stays
        // upright.
        using (App.Gui.Rotated(angle, area.Center)) App.Gui.DrawTexture(area, spinner);
        angle = (angle + 1) % 360;
    }

    /// <summary>
    /// Four shifted copies form the outline, and the fill comes last to lie on top. The shared
    /// style changes color on the way, so both colors are set on each call.
    /// </summary>
    void DrawOutlined(Rect area, string text)
    {
        connectTxtStyle.Color = outlineColor;
        App.Gui.Label(area with { Y = area.Y - OutlineWidth }, text, connectTxtStyle);
        App.Gui.Label(area with { Y = area.Y + OutlineWidth }, text, connectTxtStyle);
        App.Gui.Label(area with { X = area.X - OutlineWidth }, text, connectTxtStyle);
        App.Gui.Label(area with { X = area.X + OutlineWidth }, text, connectTxtStyle);
        connectTxtStyle.Color = textColor;
        App.Gui.Label(area, text, connectTxtStyle);
    }

    void ChooseColors()
    {
        // Hidden text is still drawn, but with zero alpha, so the spinner remains visible without
        // it.
        textColor = new Color(1, 0.9f, 0.78f, isShowProgressText ? 1 : 0);
        outlineColor = isShowProgressText ? Color.Black : Color.Clear;
    }

    void OnGetLoadingTextScreen(int id, object? response)
    {
        LoadingResources.ReadVisibilityFlag(response, nameof(OnGetLoadingTextScreen), ref isShowProgressText);
        ChooseColors();
    }
}
