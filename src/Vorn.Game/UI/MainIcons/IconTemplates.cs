using Vorn.Core;

namespace Vorn.UI;

/// <summary>The panel elements that are copied for each icon. The timer's background is optional.</summary>
sealed record IconTemplates(
    UICompInstance Panel, ElementData demoBgElemData, ElementData demoIconElemData, ElementData demoNameElemData,
    ElementData demoTimeElemData, ElementData? demoTimeBgElemData)
{
    public const string Background = "btn_demo_bg";

    /// <summary>Hides the templates. Logs an error and returns null if one is missing.</summary>
    public static IconTemplates? Read(UICompInstance panel)
    {
        if ((Take(Background), Take("img_icon"), Take("txt_name"), Take("txt_time")) is ({ } bg, { } icon, { } name, { } time))
        {
            return new IconTemplates(panel, bg, icon, name, time, Take("img_time"));
        }
        CustomDebug.LogError($"The panel {panel.CustomId} lacks one of {Background}, img_icon, txt_name and txt_time.");
        return null;

        ElementData? Take(string id)
        {
            var element = panel.GetElement(id);
            element?.Hide();
            return element?.Data;
        }
    }

    /// <summary>Adds a copy of a template to the panel, without a custom id.</summary>
    public UIComponent Instantiate(ElementData template, UIComponent? parent)
    {
        var data = template.DeepClone();
        data.elemId = Panel.CreateElemId();
        data.customId = "";
        data.parentId = parent?.ElemId ?? "";
        var element = Panel.AddElement(data, useAnchorPosition: true)
            ?? throw new InvalidOperationException($"The panel {Panel.CustomId} already has an element {data.elemId}.");
        // An added element doesn't know its panel, and would keep its touch area while the panel is hidden.
        element.UiPanel = Panel;
        element.CheckActuallyShowStateChange();
        return element;
    }
}
