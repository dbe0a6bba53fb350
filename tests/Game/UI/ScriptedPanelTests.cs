/*
 * Runs script source in a ScriptRuntime with the game's bindings, against panels installed in a
 * PanelStage, to check that scripts can load, fill and close panels. Print and Report both append
 * to the same list, so a script error would show up there and break the exact comparisons. Panels
 * load over several frames, so each test steps the stage until the script's callback has had its
 * effect before it asserts.
 */
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ScriptedPanelTests : IDisposable
{
    readonly PanelStage stage = new();
    readonly List<string> printed = [];
    readonly ScriptRuntime scripts;

    public ScriptedPanelTests()
    {
        scripts = new ScriptRuntime(new ScriptOptions { Print = printed.Add, Report = printed.Add });
        ScriptBinding.AddTo(scripts);
    }

    public void Dispose()
    {
        scripts.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void Script_fills_a_panel_and_receives_taps()
    {
        stage.Install(
            "bag", PanelStage.Element("text_1", "title", PanelStage.Text), PanelStage.Element("button_1", "close"));
        scripts.Run("""
            StaticModuleFunc.LoadCompInstance('bag', function(name, panel)
                panel:SetTextByID('title', name)
                panel:GetTextViewByID('title'):SetPosition(100, nil, true, false)
                panel:SetColor('title', { r = 1, g = 0, b = 0, a = 1 })
                panel:RegistButtonTrigger('close', 130, nil, nil, function(id, at)
                    print(id, at.x, panel:GetPosByID('title').x, panel:GetRectByID('close').width)
                    StaticModuleFunc.RecycleCompInstance(panel)
                end)
                panel:Show()
            end)
            """, "view");
        // The callback shows the panel as its last action, so this notice means that the title and
        // the button trigger are already set.
        stage.Stage.StepUntil(() => stage.Notices.EndsWith("+bag"));
        var panel = UICompInstanceManager.Instance.GetUsingUIPanel("bag")!;
        Assert.Empty(printed);
        stage.Stage.Step(frames: 5);
        stage.Press(360, 640);
        stage.Release(361, 640);
        // The release lands one pixel right of the press, and 361 shows that the script receives
        // the release position. The other numbers are the x given to SetPosition and the button's
        // width.
        Assert.Equal(["close\t361.0\t100.0\t100.0"], printed);
        Assert.Equal(("-bag +bag -bag", "bag"), (stage.Notices, panel.GetElement("title")!.Object.Get<Text>()!.Content));
    }

    [Fact]
    public void Script_builds_a_cell_request_and_loads_a_panel_by_index()
    {
        stage.Install("cell");
        scripts.Run("""
            local request = StaticModuleFunc.CreateDDataUpdateReq()
            request:SetChangeImageReq('icon', 'tex_a/red')
            StaticModuleFunc.LoadCompInstance('cell', function(name, panel, index)
                print(name, index)
                StaticModuleFunc.DestroyCompInstance(panel)
            end, 7)
            """, "list");
        stage.Stage.StepUntil(() => printed.Count > 0);
        // The 7 passed after the callback comes back as its third argument. An error in the
        // request calls would have added a line here.
        Assert.Equal(["cell\t7"], printed);
        Assert.Null(UICompInstanceManager.Instance.GetUsingUIPanel("cell"));
    }
}
