/*
 * Opens a panel from a script and calls methods that exist only on certain widgets, passing
 * numbers, tables, colour strings and nil to see that the binding converts them. Output and error
 * reports go to the same list, so a failing call would also spoil the final comparison.
 */
using Vorn.Script;

namespace Vorn.Game.Tests;

public sealed class ScriptedWidgetTests
{
    [Fact]
    public void Script_can_call_widget_specific_methods()
    {
        using var stage = new WidgetStage();
        var printed = new List<string>();
        using var scripts = new ScriptRuntime(new ScriptOptions { Print = printed.Add, Report = printed.Add });
        ScriptBinding.AddTo(scripts);
        stage.Open(
            PanelStage.Element("button_1", "button", PanelStage.Image),
            PanelStage.Element("inputfield_1", "field", "\"inputFieldCompData\": { \"isInited\": true }"),
            PanelStage.Element("image_1", "image", PanelStage.Image));
        scripts.Run("""
            StaticModuleFunc.LoadCompInstance('bag', function(name, panel)
                local button, image = panel:GetButtonViewByID('button'), panel:GetImageViewByID('image')
                print(button:SetCheckBox(true))
                button:SetMatValue('_Float1', 2)
                button:SetMatValue({ 0, 1 })
                button:SetMatValue('_Color', '#ff0000')
                image:SetNativeSize(false)
                image:SetPercentSize(nil)
                local field = panel:GetInputfieldViewByID('field')
                field:SetOnKeyPress(function(text) return text .. '!' end)
                field:SetOnValueChagne(print)
                field:SetText('勇者')
                print(field:GetInputTextContent(), field.isLock, field:GetInputText() ~= nil)
            end)
            """, "view");
        // The script's callback runs only once the panel has loaded, so frames are stepped until
        // all three lines are there.
        stage.Stage.StepUntil(() => printed.Count > 2);
        // The second line comes from the change callback during SetText. The third lacks the
        // exclamation mark, since the key press callback does not alter the stored text.
        Assert.Equal(["true", "勇者", "勇者\tfalse\ttrue"], printed);
    }
}
