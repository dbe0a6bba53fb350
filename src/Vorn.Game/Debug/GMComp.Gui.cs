/*
 * Draws the debug overlay afresh on each GUI pass and handles its clicks in the same calls. The
 * fields hideUI, detailsShown and isShow choose what appears: only the restore button, the two
 * opening buttons, or the details panel, which offers command groups when isShow is set and
 * toggles otherwise. A click changes these fields at once, so whatever is drawn later in the same
 * pass already follows the new state. Opening the panel also switches InputManager off, and
 * closing it goes through Reset. Fonts and scaled widths depend on CreateStyles having run.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

// The overlay's immediate-mode GUI.
public sealed partial class GMComp
{
    static readonly Color Green = new(0, 1, 0);

    GuiStyle text = new(), memoryText = new(), button = new(), field = new(), invisible = new(), backdrop = new();

    /// <summary>For captions too long for their columns at the normal size.</summary>
    GuiStyle smallText = new(), smallButton = new();

    /// <summary>The UI scale: screen width divided by 720.</summary>
    float scale = 1;

    protected override void OnGui()
    {
        if (Config.GmEnable == 0)
        {
            Enabled = false;
            return;
        }
        if (hideUI)
        {
            DrawRestoreButton();
            return;
        }
        // Drawn before the area opens, so it uses plain screen coordinates and lies behind the
        // controls.
        if (isShow) App.Gui.Label(new Rect(0, 0, App.Screen.Width, App.Screen.Height / 2f), "", backdrop);
        using var area = App.Gui.Area(new Vector2(App.Screen.Width * 0.01f, App.Screen.SafeTop));
        DrawStats();
        if (detailsShown) DrawDetails();
        else DrawOpenButtons();
    }

    /// <summary>
    /// Sizes follow the scale: on a screen 1080 wide it is 1.5, so normal text gets 33 and small
    /// text 25 (25.5 cut to an integer), while memoryText stays at 26. The small styles copy text
    /// and button, which must therefore be assigned first.
    /// </summary>
    void CreateStyles()
    {
        scale = UIRoot.ScaleFactorBaseOn720;
        var (defaults, size) = (App.Gui.Styles, (int)(22 * scale));
        text = new GuiStyle { Size = size, Color = Green };
        memoryText = new GuiStyle { Size = 26, Color = new Color(1, 0, 0) };
        button = defaults.Button with { Size = size, Color = Green, Padding = new Vector2(4, 5) };
        field = defaults.TextField with { Size = size };
        (smallText, smallButton) = (text with { Size = (int)(17 * scale) }, button with { Size = (int)(17 * scale) });
        invisible = new GuiStyle { Color = Color.Clear };
        backdrop = new GuiStyle { Fill = Color.Black.WithAlpha(0.5f) };
    }

    void DrawRestoreButton()
    {
        if (App.Gui.Button(new Rect(0, 0, 100 * scale, 20), "显示UI", invisible)) ShowUI();
    }

    void ShowUI()
    {
        hideUI = false;
        // Undoes "隐藏UI", which turned the camera off; after "隐藏菜单" the camera was left on and only
        // the flag matters.
        UIRoot.Instance.UICam.Enabled = true;
    }

    void DrawStats()
    {
        if (!hideMemory)
        {
            // The reading is cached and refreshed once per MemoryInterval, while the label is
            // redrawn from the cache on each pass.
            if (App.Clock.Time - lastMemoryTime >= MemoryInterval)
            {
                lastMemoryTime = App.Clock.Time;
                memoryData = NativeInterfaceHelp.GetMemory();
            }
            if (memoryData is { } memory)
            {
                var used = $"max:{memory.maxMemory} use:{memory.totalMemory} free:{memory.freeMemory}";
                App.Gui.Label($"{used} fps:{FPSManager.Instance.CurFPS}", style: memoryText);
            }
        }
        App.Gui.Label($"下载非必更资源:{LoadResPolicy.GetOptionalProgress()}", style: text);
    }

    void DrawOpenButtons()
    {
        if (Button("显示详情")) OpenDetails();
        if (Button("显示GM")) OpenCommands();
    }

    void DrawDetails()
    {
        using (App.Gui.Row())
        {
            if (Button("关闭详情")) CloseDetails();
            if (isShow) DrawGroups();
            else DrawToggles();
        }
        if (profiling && !isShow) DrawLightSliders();
        DrawTools();
        foreach (var row in allGMList)
        {
            // Group buttons store their index in Groups, so that array must follow the numeric
            // order of gmType: the third button sets chooseSub to 2 and shows the rows whose
            // gmType is 2.
            if ((int)row.gmType == chooseSub) DrawCommand(row);
        }
        App.Gui.Label($"stage:{gameStage}", 250, text);
    }

    void DrawGroups()
    {
        if (Button("关闭GM")) CloseDetails();
        for (var group = 0; group < GMDeltail.Groups.Length; group++)
        {
            if (Button(GMDeltail.Groups[group], 50)) chooseSub = group;
        }
    }

    void DrawToggles()
    {
        if (Button("显示GM")) OpenCommands();
        if (Button("隐藏UI"))
        {
            hideUI = true;
            UIRoot.Instance.UICam.Enabled = false;
        }
        if (Button("隐藏菜单"))
        {
            // Closing the panel first means that the restore button later brings back the opening
            // buttons, not the open panel.
            CloseDetails();
            hideUI = true;
        }
        if (Button("开始记录")) MainUpdate.Instance.AddComponent<CaptureScreenWhenLevelUp>();
        profiling = App.Gui.Toggle(profiling, "调试", style: text);
    }

    void DrawLightSliders()
    {
        for (var axis = 0; axis < 3; axis++)
        {
            // Disposed at the end of each iteration, which gives each axis its own row.
            using var row = App.Gui.Row();
            var value = App.Gui.Slider(lightCorrection[axis], -1000, 1000, 400, 30);
            lightCorrection = lightCorrection.WithElement(axis, value);
            App.Gui.Label(value.ToString("F2", CultureInfo.InvariantCulture), 80, text);
        }
        App.RenderPipeline.Globals.SetVector("_LightCorrection", new Vector4(lightCorrection, 0));
    }

    void DrawTools()
    {
        using (App.Gui.Row())
        {
            if (Consult.GotError) App.Gui.Label("有错误日志", style: text);
            if (ToolButton("发日志到服务器")) Consult.SendToServer();
            if (ToolButton("打开LuaInputView")) LuaManager.Instance.GetLua("CommonLuaInputView")?.Call("open");
            // The view is looked up only on a click; if there is none, the panel stays open.
            if (ToolButton("Lua调试") && LuaManager.Instance.GetLua("LuaDebugView") is { } view)
            {
                view.Call("open");
                CloseDetails();
            }
        }
        using (App.Gui.Row())
        {
            if (ToolButton("查看Log"))
            {
                if (reporter.Exists()) reporter.Show();
                CloseDetails();
            }
            if (ToolButton("显示内存")) hideMemory = !hideMemory;
            if (ToolButton("手动GC")) MainUpdate.Instance.ClearResAndGC();
        }
    }

    void DrawCommand(GMDeltail row)
    {
        using var line = App.Gui.Row();
        App.Gui.Label(row.buttonname + ":", 180, smallText);
        // The typed text is stored back in the row because the next pass draws the field from it,
        // and SendCommand gets the same row.
        row.inputCommand0 = DrawInput(row.inputCommand0);
        row.inputCommand1 = DrawInput(row.inputCommand1);
        if (Button("请求")) SendCommand(row);
    }

    /// <param name="typed">The field's current text; null draws a gap instead of a field.</param>
    string? DrawInput(string? typed)
    {
        if (typed != null) return App.Gui.TextField(typed, 120, field);
        // Takes the place of the 120-wide field, so the request button stays roughly in its
        // column.
        App.Gui.Gap(124);
        return null;
    }

    bool Button(string caption, float width = 100) => App.Gui.Button(caption, width * scale, button);

    bool ToolButton(string caption) => App.Gui.Button(caption, 150 * scale, smallButton);

    void OpenDetails()
    {
        detailsShown = true;
        InputManager.Instance.SetActive(false);
    }

    void OpenCommands()
    {
        OpenDetails();
        isShow = true;
    }

    void CloseDetails()
    {
        detailsShown = false;
        Reset();
    }
}
