/*
 * Draws a debug panel in immediate mode and turns its clicks into state changes. OnGui calls Draw,
 * or shows only the restore button while hideUI is set. Draw picks the closed or the open layout
 * from detailsShown, and within the open one commands.IsOpen swaps the toggles for the command
 * groups. OpenDetails switches player input off and CloseDetails switches it on again through
 * Reset, so open and close the panel through these two. Stage messages arrive separately over the
 * message bus, from OnCreated until OnDestroyed.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The debug (GM) overlay: statistics, toggles and server test commands. The server enables it per player
/// (<see cref="Config.GmEnable"/>). Player input is disabled while its panel is open.
/// </summary>
public sealed class GMComp : Component
{
    readonly OverlayGui gui = new(Engine.App.Current.Gui, UIRoot.ScaleFactorBaseOn720);
    readonly OverlayStats stats = new(Engine.App.Current.Clock);
    readonly OverlayCommands commands = new();
    readonly OverlayLightSliders light = new(Engine.App.Current.RenderPipeline);
    readonly BusHandlers busHandlers;

    /// <summary>Hides everything except an invisible button that restores the overlay.</summary>
    bool hideUI;
    /// <summary>
    /// Set while the panel is open. OpenCommands sets it too, because the command page is drawn
    /// only inside the details.
    /// </summary>
    bool detailsShown;
    string? gameStage;
    LogViewer? reporter;

    /// <summary>
    /// Built here because a field initializer cannot refer to the instance method OnGameStage.
    /// </summary>
    public GMComp() => busHandlers = new BusHandlers { Messages = [(ENotificationInfo.GAME_STAGE, OnGameStage)] };

    /// <summary>The start-up stages posted with <see cref="ENotificationInfo.GAME_STAGE"/>.</summary>
    public enum EStageType
    {
        Init,
        InitBeforeUpdateRes,
        CheckNetWork,
        StartCheckRes,
        ResUpdateFinish,
        InitAfterUpdateRes,
        ShowLoadingScreen,
        HideLoadingScreen,
        OnOpenLogin,
        LuaStart,
        Max,
    }

    /// <summary>Closes the command page and re-enables player input.</summary>
    public void Reset()
    {
        // Leaves detailsShown alone; CloseDetails clears that flag before it calls this.
        commands.Close();
        InputManager.Instance.SetActive(true);
    }

    protected override void OnCreated()
    {
        busHandlers.Register();
        reporter = App.World.FindComponent<LogViewer>() ?? ReporterExpand.CreateReporter(Object);
    }

    /// <summary>The server may disable the overlay while it is blocking input or hiding the UI, so restore both.</summary>
    protected override void OnDisabled()
    {
        // CloseDetails also closes the command page, so a later enable starts with the closed
        // layout.
        if (detailsShown) CloseDetails();
        if (hideUI) ShowUI();
    }

    protected override void OnDestroyed() => busHandlers.Remove();

    protected override void OnGui()
    {
        if (Config.GmEnable == 0) Enabled = false;
        else if (!hideUI) Draw();
        else if (gui.CornerButton("显示UI")) ShowUI();
    }

    void Draw()
    {
        // Drawn first so that the controls lie on top of it.
        if (commands.IsOpen) gui.Backdrop(new Rect(0, 0, App.Screen.Width, App.Screen.Height / 2f));
        using var area = App.Gui.Area(new Vector2(App.Screen.Width * 0.01f, App.Screen.SafeTop));
        stats.Draw(gui);
        if (detailsShown) DrawDetails();
        else DrawOpenButtons();
    }

    void DrawOpenButtons()
    {
        if (gui.Button("显示详情")) OpenDetails();
        if (gui.Button("显示GM")) OpenCommands();
    }

    void DrawDetails()
    {
        using (gui.Row())
        {
            if (gui.Button("关闭详情")) CloseDetails();
            // After a click on the close button the command page is already closed, so the rest of
            // this pass draws the toggles.
            if (commands.IsOpen) DrawCommandButtons();
            else DrawToggles();
        }
        if (!commands.IsOpen) light.DrawIfEnabled(gui);
        DrawTools();
        commands.DrawSelectedGroup(gui);
        gui.Label($"stage:{gameStage}", 250);
    }

    void DrawCommandButtons()
    {
        // Closes the whole panel, not just the command page.
        if (gui.Button("关闭GM")) CloseDetails();
        commands.DrawGroupButtons(gui);
    }

    void DrawToggles()
    {
        if (gui.Button("显示GM")) OpenCommands();
        if (gui.Button("隐藏UI"))
        {
            // detailsShown stays set, so input remains off and the panel is open again after
            // ShowUI.
            hideUI = true;
            UIRoot.Instance.UICam.Enabled = false;
        }
        if (gui.Button("隐藏菜单"))
        {
            // Unlike the button above, this one gives input back and leaves the UI camera on; only
            // the overlay disappears.
            CloseDetails();
            hideUI = true;
        }
        if (gui.Button("开始记录")) MainUpdate.Instance.AddComponent<CaptureScreenWhenLevelUp>();
        light.DrawToggle(gui);
    }

    void DrawTools()
    {
        using (gui.Row())
        {
            if (Consult.GotError) gui.Label("有错误日志");
            if (gui.ToolButton("发日志到服务器")) Consult.SendToServer();
            if (gui.ToolButton("打开LuaInputView")) LuaManager.Instance.GetLua("CommonLuaInputView")?.Call("open");
            if (gui.ToolButton("Lua调试") && LuaManager.Instance.GetLua("LuaDebugView") is { } view)
            {
                // The panel closes only if the view was found; otherwise it stays open.
                view.Call("open");
                CloseDetails();
            }
        }
        using (gui.Row())
        {
            if (gui.ToolButton("查看Log"))
            {
                if (reporter.Exists()) reporter.Show();
                CloseDetails();
            }
            if (gui.ToolButton("显示内存")) stats.ToggleMemory();
            if (gui.ToolButton("手动GC")) MainUpdate.Instance.ClearResAndGC();
        }
    }

    void ShowUI()
    {
        hideUI = false;
        UIRoot.Instance.UICam.Enabled = true;
    }

    void OpenDetails()
    {
        detailsShown = true;
        InputManager.Instance.SetActive(false);
    }

    void OpenCommands()
    {
        OpenDetails();
        commands.Open();
    }

    void CloseDetails()
    {
        detailsShown = false;
        Reset();
    }

    void OnGameStage(int id, object? stage)
    {
        // An enum value becomes its name, such as "LuaStart", and null becomes an empty string.
        gameStage = $"{stage}";
        CustomDebug.LogWarning(gameStage);
    }
}
