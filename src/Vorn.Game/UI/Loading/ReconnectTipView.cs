using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Lies over everything while the server is being reached: a picture that turns, with a text.</summary>
public sealed class ReconnectTipView : Component
{
    const int fontSize = 26;

    /// <summary>Pixels that the outline stands out.</summary>
    const float OutlineWidth = 3;

    readonly GuiStyle connectTxtStyle = new() { Anchor = TextAnchor.MiddleCenter, Bold = true };
    readonly Texture2D? connectImg = LoadingResources.Picture(ResourcesPath.connectImg);
    readonly Texture2D? reconnectImg = LoadingResources.Picture(ResourcesPath.reconnectImg);
    Rect rectConnect, rectConnectText, rectReconnect, rectReconnectText;
    Color textColor, outlineColor;
    string connectTip = "", reconnectTip = "";
    short showDelay = 5, connectShowCount;
    bool isConnect, isReconnect, isShowProgressText = true;
    float angle;

    /// <summary>What is being said; none while nothing is seen, and as long as the delay lasts.</summary>
    internal string? Shown
    {
        get
        {
            if (!Enabled) return null;
            if (isReconnect) return reconnectTip;
            return isConnect && connectShowCount > showDelay ? connectTip : null;
        }
    }

    public void Init()
    {
        connectTxtStyle.Font = LoadingResources.Typeface();
        ChooseColors();
        RefreshScreenSetting();
        NotificationManager.Instance.AddMessage(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen);
    }

    public void ShowReconnect(string tip)
    {
        (isReconnect, reconnectTip, angle) = (true, tip, 0);
        Enabled = true;
    }

    /// <param name="showDelay">Passes of the immediate GUI before anything is seen: short waits don't flicker.</param>
    public void ShowConnecting(string tip, short showDelay)
    {
        if (isConnect) return;
        (isConnect, connectTip, angle) = (true, tip, 0);
        (this.showDelay, connectShowCount) = (showDelay, 0);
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
        isConnect = isReconnect = false;
        Enabled = false;
    }

    /// <summary>Lays everything out for the screen and its banner.</summary>
    public void RefreshScreenSetting()
    {
        var screen = ReferenceScreen.BelowBanner;
        connectTxtStyle.Size = screen.FontSize(fontSize);
        rectConnect = rectConnectText = Place(-125, -160, 245, 240);
        rectReconnect = Place(-50, -160, 92, 92);
        rectReconnectText = Place(-43, -70, 92, 92);

        // Pictures that turn keep their proportions on every screen, so one scale does for both directions.
        Rect Place(float x, float y, float width, float height)
        {
            var scale = screen.ScaleY;
            return new Rect(screen.CenterX + (x * scale), screen.CenterY + (y * scale), width * scale, height * scale);
        }
    }

    protected override void OnGui()
    {
        if (isConnect && connectShowCount <= showDelay) connectShowCount++;
        if (isConnect && connectShowCount > showDelay) Draw(connectTip, rectConnectText, connectImg, rectConnect);
        if (isReconnect) Draw(reconnectTip, rectReconnectText, reconnectImg, rectReconnect);
    }

    protected override void OnDestroyed()
    {
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.GetLoadingTextScreen, OnGetLoadingTextScreen);
        connectImg?.Destroy();
        reconnectImg?.Destroy();
    }

    void Draw(string text, Rect textArea, Texture2D? picture, Rect area)
    {
        DrawOutlined(textArea, text);
        using (App.Gui.Turned(angle, area.Center)) App.Gui.Picture(area, picture);
        angle = (angle + 1) % 360;
    }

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
        textColor = new Color(1, 0.9f, 0.78f, isShowProgressText ? 1 : 0);
        outlineColor = isShowProgressText ? Color.Black : Color.Clear;
    }

    void OnGetLoadingTextScreen(int id, object? answer)
    {
        LoadingResources.ReadScreening(answer, nameof(OnGetLoadingTextScreen), ref isShowProgressText);
        ChooseColors();
    }
}
