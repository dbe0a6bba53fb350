/*
 * Holds three parts of the debug overlay, which GMComp draws on each GUI pass: figures, server
 * commands and light sliders. Each keeps its own state between passes, because the immediate-mode
 * controls only take the current value and return the new one.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The debug overlay's memory, frame rate and download figures.</summary>
sealed class OverlayStats(Clock clock)
{
    /// <summary>Seconds between memory queries, each of which is a call to the host.</summary>
    const float MemoryInterval = 5;

    bool hideMemory = true;
    MemoryData? memoryData;
    float lastMemoryTime;

    public void ToggleMemory() => hideMemory = !hideMemory;

    public void Draw(OverlayGui gui)
    {
        if (!hideMemory) DrawMemory(gui);
        gui.Label($"下载非必更资源:{LoadResPolicy.GetOptionalProgress()}");
    }

    void DrawMemory(OverlayGui gui)
    {
        // Runs only while the figures are shown. After a query at 12 s, passes reuse its result
        // until the clock reaches 17 s.
        if (clock.Time - lastMemoryTime >= MemoryInterval)
        {
            lastMemoryTime = clock.Time;
            memoryData = NativeInterfaceHelp.GetMemory();
        }
        // Nothing is drawn until a query has given a result.
        if (memoryData is not { } memory) return;
        var used = $"max:{memory.maxMemory} use:{memory.totalMemory} free:{memory.freeMemory}";
        gui.HighlightedLabel($"{used} fps:{FPSManager.Instance.CurFPS}");
    }
}

/// <summary>The debug overlay's server commands, shown one group at a time.</summary>
sealed class OverlayCommands
{
    const int NoGroup = -1;

    readonly List<GMDeltail> allGMList = GMDeltail.CreateAll();
    /// <summary>
    /// Index of the chosen group, or NoGroup, which matches no EGMType value and therefore draws no
    /// rows.
    /// </summary>
    int chooseSub = NoGroup;

    public bool IsOpen { get; private set; }

    public void Open() => IsOpen = true;

    public void Close()
    {
        IsOpen = false;
        // The next opening starts with no group chosen, but the rows keep their typed text.
        chooseSub = NoGroup;
    }

    public void DrawGroupButtons(OverlayGui gui)
    {
        for (var group = 0; group < GMDeltail.Groups.Length; group++)
        {
            if (gui.Button(GMDeltail.Groups[group], 50)) chooseSub = group;
        }
    }

    public void DrawSelectedGroup(OverlayGui gui)
    {
        foreach (var row in allGMList)
        {
            if ((int)row.gmType != chooseSub) continue;
            using var line = gui.Row();
            gui.SmallLabel(row.buttonname + ":", 180);
            // Null goes in and comes back as null, so a command without this placeholder never
            // gains a field.
            row.inputCommand0 = gui.OptionalField(row.inputCommand0);
            row.inputCommand1 = gui.OptionalField(row.inputCommand1);
            if (gui.Button("请求")) StaticModuleFunc.SendGMCommand(row.command, row.inputCommand0 ?? "", row.inputCommand1 ?? "");
        }
    }
}

/// <summary>The debug overlay's sliders for the shaders' light correction.</summary>
sealed class OverlayLightSliders(RenderPipeline pipeline)
{
    bool profiling;
    Vector3 lightCorrection;

    public void DrawToggle(OverlayGui gui) => profiling = gui.Toggle(profiling, "调试");

    public void DrawIfEnabled(OverlayGui gui)
    {
        // While this is off the vector is no longer sent, and the sliders keep their values for
        // the next time.
        if (!profiling) return;
        for (var axis = 0; axis < 3; axis++)
        {
            using var row = gui.Row();
            var value = gui.Slider(lightCorrection[axis], -1000, 1000);
            // Vector3 is a value type, so the changed copy has to be stored back.
            lightCorrection = lightCorrection.WithElement(axis, value);
            gui.Label(value.ToString("F2", CultureInfo.InvariantCulture), 80);
        }
        // Sent on every pass while the sliders are shown, even if none has moved.
        pipeline.Globals.SetVector("_LightCorrection", new Vector4(lightCorrection, 0));
    }
}
