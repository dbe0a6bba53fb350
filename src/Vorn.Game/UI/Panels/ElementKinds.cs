using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Creates an element's scene object and component. The prefix of the element type selects the component.</summary>
static class ElementKinds
{
    static readonly ImmutableArray<(string Prefix, Func<SceneObject, UIComponent> Add)> ComponentsByPrefix =
    [
        ("button", static obj => obj.Add<ButtonView>()),
        ("image", static obj => obj.Add<ImageView>()),
        ("text", static obj => obj.Add<TextView>()),
        ("rawimage", static obj => obj.Add<RawImageView>()),
        ("dynamiclist", static obj => obj.Add<DynamicListView>()),
        ("dynamicqueue", static obj => obj.Add<DynamicQueueView>()),
        ("inputfield", static obj => obj.Add<InputFieldView>()),
        ("scrollview", static obj => obj.Add<ScrollView>()),
    ];

    /// <param name="template">Null for a plain container, and for a progress bar, whose parts are child elements.</param>
    public static UIComponent Create(ElementData data, SceneObject? template)
    {
        if (template.Exists()) return Add(template.Copy(), data.elemType);
        var empty = App.Current.World.Create(data.elemType);
        return StartsWith(data.elemType, "progressbar") ? empty.Add<ProgressBarElem>() : empty.Add<UIComponent>();
    }

    static UIComponent Add(SceneObject obj, string type)
    {
        foreach (var (prefix, add) in ComponentsByPrefix)
        {
            if (StartsWith(type, prefix)) return add(obj);
        }
        return obj.Add<UIComponent>();
    }

    static bool StartsWith(string type, string prefix) => type.StartsWith(prefix, StringComparison.Ordinal);
}
