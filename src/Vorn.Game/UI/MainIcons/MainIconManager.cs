using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// The icon bar of the main screen: one button for each opened function, and a switch that folds the buttons away. The scripts
/// start it with a command, feed it red dots and timers, and open the function whose icon was clicked.
/// </summary>
public sealed partial class MainIconManager
{
    /// <summary>The number of frames that an icon's move and the switch's turn take.</summary>
    public const int UPDATE_FRAME_COUNT = 10;

    /// <summary>The number of frames between two shakes.</summary>
    public const int SHAKE_INTERVAL = 90;

    public const string MAIN_ICON_PANEL = "main_icon_panel";
    public const string BTN_RIGHT_SWITCH = "btn_right_switch", IMG_RIGHT_SWITCH = "img_right_switch";

    /// <summary>Just in front of the main screen's other buttons.</summary>
    internal const int TouchLevel = ViewTrigger.MAIN_VIEW - 1;

    readonly IconSettings settings = new();
    readonly FoldSwitch foldSwitch = new();
    readonly List<uint> timeUpFuncList = [];
    readonly BusHandlers busHandlers;
    UICompInstance? uiPanel;
    // Null until the panel has loaded.
    IconSet? icons;
    DupMenuStatus dupMenuStatus;
    bool isInstanceInited, showGuideDone;
    int overUpdatePosCount;
    string? pressId;

    public MainIconManager() => busHandlers = new BusHandlers
    {
        Messages = [(ENotificationInfo.MainIconStateShow, cbMessage), (ENotificationInfo.MainIconStateHide, cbMessage)],
        Commands =
        [
            (NoticeCommand.EnterLoading, cbCommand),
            (NoticeCommand.ReEnterScene, cbCommand),
            (NoticeCommand.MAINICON_INIT_FISHION, cbCommand),
            (NoticeCommand.FULL_SCREEN_UI_OPEN, cbCommand),
            (NoticeCommand.FULL_SCREEN_UI_ClOSE, cbCommand),
        ],
    };

    /// <summary>The screen areas. Icons of <see cref="bottomMid"/> are not laid out.</summary>
    public enum MainIconType
    {
        topLeft,
        topRight,
        midRight,
        midLeft,
        bottomMid,
        length,
    }

    /// <summary>The column "menu" of a map's row.</summary>
    public enum DupMenuStatus
    {
        show,

        /// <summary>The bar starts folded, and folds again a while after the player has unfolded it.</summary>
        hide,
        noMenu,
    }

    [ForScripts]
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    /// <summary>The bottom area never folds.</summary>
    [ForScripts]
    public bool SwitchBottom => true;

    static NotificationManager Bus => NotificationManager.Instance;

    /// <summary>True about once a second, or in every frame if the frame rate is not limited.</summary>
    static bool IsTick => App.Current.TargetFrameRate <= 0 || App.Current.Clock.Frame % App.Current.TargetFrameRate == 0;

    public void Init()
    {
        busHandlers.Register();
        isInstanceInited = true;
    }

    public void Update()
    {
        if (!isInstanceInited || icons == null) return;
        var (isTick, haveSettled) = (IsTick, false);
        foreach (var icon in icons.All)
        {
            icon.Animate(showsEffect: dupMenuStatus != DupMenuStatus.noMenu);
            if (isTick && icon.UpdateTime()) timeUpFuncList.Add(icon.FuncId);
            if (!showGuideDone && icon.PosUpdateLeftFrame == 0) haveSettled |= ++overUpdatePosCount >= icons.All.Count;
        }
        if (haveSettled)
        {
            showGuideDone = true;
            GuideLogicManager.Instance.OnMainIconShowOrHide(foldSwitch.switchRight);
        }
        foldSwitch.UpdateSwitchRotate();
        PostExpiredTimers();
        if (isTick && dupMenuStatus == DupMenuStatus.hide && foldSwitch.CountDownToFold()) ChangeRightSwitchStatus(false);
    }

    /// <summary>Drops the panel and all that the scripts have set. The fold state and the subscriptions stay.</summary>
    public void Reset()
    {
        if (uiPanel == null) return;
        icons?.RemoveAll();
        foldSwitch.Detach();
        settings.Clear();
        timeUpFuncList.Clear();
        UICompInstanceManager.Instance.DestroyUIPanel(uiPanel);
        uiPanel = null;
        icons = null;
    }

    public void Destroy()
    {
        Reset();
        if (!isInstanceInited) return;
        busHandlers.Remove();
        isInstanceInited = false;
    }

    /// <summary>Adds or removes the function's icon, according to whether the function is open.</summary>
    public void CheckFunc(uint funcId)
    {
        if (FuncManager.Instance.IsOpened((int)funcId)) icons?.Add(funcId, foldSwitch.switchRight);
        else icons?.Remove(funcId, foldSwitch.switchRight);
    }

    public void ChangeLanguage()
    {
        if (icons == null) return;
        foreach (var icon in icons.All) icon.ChangeLanguage();
    }

    [ForScripts]
    public UIComponent? GetFuncElem(uint funcId) => icons?.Find(funcId)?.BgElem;

    /// <summary>The icon's position while the bar is unfolded, relative to its area's anchor.</summary>
    [ForScripts]
    public Vector3 GetFuncIconPos(uint funcId) => new(icons?.Find(funcId)?.ShowPos ?? Vector2.Zero, 0);

    /// <returns>-1 if the function has no icon.</returns>
    [ForScripts]
    public int GetFuncElemUpdateLeftFrame(uint funcId) => icons?.Find(funcId)?.PosUpdateLeftFrame ?? -1;

    /// <summary>True if no icon is moving.</summary>
    public bool IsUpdateLeftFrameZero() => icons?.IsAnyMoving() != true;

    [ForScripts]
    public void SetFuncIcon(uint funcId, string? icon) => SetLook(funcId, new IconInfo(null, icon, null));

    [ForScripts]
    public void SetFuncBg(uint funcId, string? bg) => SetLook(funcId, new IconInfo(bg, null, null));

    [ForScripts]
    public void SetFuncName(uint funcId, string? name) => SetLook(funcId, new IconInfo(null, null, name));

    [ForScripts]
    public void SetTimerText(uint id, string? text) => icons?.Find(id)?.TimeElem.SetText(text);

    /// <param name="timeProps">The two members of a <see cref="TimeInfo"/>.</param>
    [ForScripts]
    public void SetFuncTime(uint funcId, int[]? timeProps)
    {
        if (timeProps is not [var type, var time, ..]) return;
        if (icons?.Find(funcId) is { } icon) icon.SetTimer(new TimeInfo(type, time));
        else settings.SetTimer(funcId, new TimeInfo(type, time));
    }

    /// <param name="count">The dot shows if this is positive.</param>
    /// <param name="showCount">The number on the dot; 0 for none.</param>
    [ForScripts]
    public void SetFuncRedCount(uint funcId, int count, int showCount)
    {
        var dot = new RedDotInfo(count, showCount);
        settings.SetRedDot(funcId, dot);
        icons?.Find(funcId)?.SetRedDot(dot);
    }

    /// <inheritdoc cref="ChangeRightSwitchStatus"/>
    [ForScripts]
    public void SwitchRightStatus(bool Value) => ChangeRightSwitchStatus(Value);

    /// <summary>Shows or hides the bar, unless the map has none. Entering a map shows it again.</summary>
    [ForScripts]
    internal void ShowBar(bool shown)
    {
        if (dupMenuStatus == DupMenuStatus.noMenu) return;
        if (shown) OnOpen();
        else OnClose();
    }

    /// <summary>Unfolds (true) or folds the bar.</summary>
    public void ChangeRightSwitchStatus(bool show)
    {
        if (foldSwitch.switchRight == show) return;
        overUpdatePosCount = 0;
        showGuideDone = false;
        foldSwitch.Set(show, settings.switchRedCount);
        if (show && dupMenuStatus == DupMenuStatus.hide) foldSwitch.RestartCountDown();
        icons?.SetUnfolded(show);
        Bus.PostMessage(ENotificationInfo.MainIconSwitchStatus, show);
    }

    public void OnPress(string id, Vector2 pos)
    {
        if (!string.IsNullOrEmpty(id)) pressId = id;
    }

    public void OnRelease(string id, Vector2 pos)
    {
        if (id == pressId) OnClick(id);
        pressId = null;
    }

    public void OnClick(string id)
    {
        if (id == BTN_RIGHT_SWITCH)
        {
            ChangeRightSwitchStatus(!foldSwitch.switchRight);
        }
        else if (id.StartsWith(IconTemplates.Background, StringComparison.Ordinal)
            && id.Split('@') is [_, var number, ..] && int.TryParse(number, CultureInfo.InvariantCulture, out var funcId))
        {
            Bus.PostMessage(ENotificationInfo.TryOpenFuncView, funcId);
        }
    }

    void cbMessage(int id, object? funcId) => CheckFunc((uint)Convert.ToInt64(funcId, CultureInfo.InvariantCulture));

    void cbCommand(string command)
    {
        switch (command)
        {
            case NoticeCommand.MAINICON_INIT_FISHION:
                uiPanel ??= UICompInstanceManager.Instance.RequestRes(MAIN_ICON_PANEL, OnUiPanelLoaded, needSelfCanvas: true);
                break;
            case NoticeCommand.EnterLoading or NoticeCommand.ReEnterScene when icons != null:
                UpdatePanelStatus();
                break;
            case NoticeCommand.FULL_SCREEN_UI_OPEN or NoticeCommand.FULL_SCREEN_UI_ClOSE:
                ShowBar(command == NoticeCommand.FULL_SCREEN_UI_ClOSE);
                break;
        }
    }

    void OnUiPanelLoaded(string name, UICompInstance panel, int? index)
    {
        uiPanel = panel;
        foldSwitch.Attach(panel, settings.switchRedCount);
        panel.RegistButtonTrigger(BTN_RIGHT_SWITCH, TouchLevel, OnPress, OnRelease: OnRelease);
        if (IconTemplates.Read(panel) is not { } templates) return;
        icons = new IconSet(templates, settings, OnPress, OnRelease);
        foreach (var funcId in MainIconTable.funcIdList) CheckFunc(funcId);
        UpdatePanelStatus();
    }

    void UpdatePanelStatus()
    {
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } map) return;
        dupMenuStatus = (DupMenuStatus)map.menu;
        ChangeRightSwitchStatus(dupMenuStatus == DupMenuStatus.show);
        if (dupMenuStatus == DupMenuStatus.noMenu) OnClose();
        else OnOpen();
    }

    void OnOpen()
    {
        if (uiPanel == null) return;
        uiPanel.Show();
        EffectManager.Instance.SetMainUIEffectActive(true);
        Bus.PostMessage(ENotificationInfo.OnOpenMainUI);
    }

    void OnClose()
    {
        if (uiPanel == null) return;
        uiPanel.Hide();
        EffectManager.Instance.SetMainUIEffectActive(false);
        Bus.PostMessage(ENotificationInfo.OnCloseMainUI);
    }

    void SetLook(uint funcId, IconInfo look)
    {
        if (icons?.Find(funcId) is { } icon) icon.SetLook(look);
        else settings.SetLook(funcId, look);
    }

    /// <summary>Posted after the icons' update, because a listener may close the function.</summary>
    void PostExpiredTimers()
    {
        while (timeUpFuncList is [.., var funcId])
        {
            timeUpFuncList.RemoveAt(timeUpFuncList.Count - 1);
            Bus.PostMessage(ENotificationInfo.FuncTimeUp, funcId);
        }
    }
}
