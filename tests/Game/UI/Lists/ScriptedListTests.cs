/*
 * Drives a list and a queue from a Lua script, as a check that the script binding passes entries,
 * callbacks and touches through to the views. The script fills both while it runs; afterwards the
 * test drags and taps the list on the stage and reads the results from the visible texts and the
 * printed lines.
 */
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class ScriptedListTests : IDisposable
{
    readonly ListStage stage = new();
    readonly List<string> printed = [];
    readonly ScriptRuntime scripts;

    public ScriptedListTests()
    {
        // Reports go to the same list as prints, so a reported script error breaks the exact
        // comparison after the run.
        scripts = new ScriptRuntime(new ScriptOptions { Print = printed.Add, Report = printed.Add });
        ScriptBinding.AddTo(scripts);
    }

    public void Dispose()
    {
        // The scripts go first, while the views that their callbacks refer to still exist.
        scripts.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void Script_fills_and_drags_a_list_and_a_queue_and_receives_taps()
    {
        var (list, queue) = (stage.OpenList(show: false), stage.OpenQueue());
        // Both panels are centred on the same spot, so the queue is hidden to keep the touches on
        // the list.
        queue.UiPanel!.Hide();
        scripts.Run($$"""
            local function entry(text)
                local request = DDataUpdateReq()
                request:SetChangeContentReq('t', text)
                return { request }
            end
            StaticModuleFunc.LoadCompInstance('{{list.UiPanel!.CustomId}}', function(_, panel)
                local list = panel:GetDynamicListViewByID('list')
                list:SetDynamicStyle('cell', 130)
                list:InitDynamicContent(function(index, button)
                    print(index, button)
                    list:ChangeDynamicContent(index, entry('tapped'))
                end)
                panel:RegistButtonTrigger('list', 130,
                    function(_, at) list:StartMoveContent(at) end, function(_, at) list:MoveContent(at) end,
                    function(_, at) list:EndMoveContent(at) end)
                for i = 0, 99 do list:AddDynamicContent(entry(tostring(i))) end
                list:AddDynamicContent('nothing')
                panel:Show()
            end)
            StaticModuleFunc.LoadCompInstance('{{queue.UiPanel.CustomId}}', function(_, panel)
                local queue = panel:GetDQueueViewByID('list')
                for i = 1, 20 do queue:EnqueueData(i % 2, entry('line' .. i)) end
                queue:SetLastestToBottom(true)
                print(queue:IsOnBottom(), queue:GetToBottomDis())
            end)
            """, "view");
        // The queue's panel is hidden, and the requested scroll is already complete when the
        // script reads the distance, without a frame in between.
        Assert.Equal(["true\t0.0"], printed);
        // Passing a string instead of a table logs this error but does not stop the script: the
        // panel is still shown afterwards.
        Assert.Contains("!LuaTypes.LUA_TTABLE", stage.Stage.Errors);
        stage.Stage.Step(frames: 8);
        // Dragging up by 100 pixels moves entry 0 out and puts entry 2 where entry 1 was, so the
        // tap at the same height reports 2 and its callback replaces that text.
        stage.Panels.Press(360, 990);
        stage.Panels.Move(360, 1090);
        stage.Panels.Release(360, 1090);
        Assert.StartsWith("1@50 2@150", stage.VisibleTexts(list));
        stage.Panels.Press(460, 990);
        stage.Panels.Release(460, 990);
        Assert.Equal("2\tb", printed[^1]);
        Assert.StartsWith("1@50 tapped@150", stage.VisibleTexts(list));
    }
}
