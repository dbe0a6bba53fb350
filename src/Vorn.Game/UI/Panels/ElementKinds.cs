using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Makes the object of an element and what brings it to life. How the element's type begins decides on that.</summary>
static class ElementKinds
{
    static readonly ImmutableArray<(string Start, Func<SceneObject, UIComponent> Add)> OfTemplates =
    [
        ("button", static thing => thing.Add<ButtonView>()),
        ("image", static thing => thing.Add<ImageView>()),
        ("text", static thing => thing.Add<TextView>()),
        ("rawimage", static thing => thing.Add<RawImageView>()),
        ("dynamiclist", static thing => thing.Add<DynamicListView>()),
        ("dynamicqueue", static thing => thing.Add<DynamicQueueView>()),
        ("inputfield", static thing => thing.Add<InputFieldView>()),
        ("scrollview", static thing => thing.Add<ScrollView>()),
    ];

    /// <param name="template">None for an element that only holds others, or a progress bar, whose parts are elements.</param>
    public static UIComponent Create(ElementData data, SceneObject? template)
    {
        if (template.Exists()) return Add(template.Copy(), data.elemType);
        var bare = App.Current.World.Create(data.elemType);
        return StartsWith(data.elemType, "progressbar") ? bare.Add<ProgressBarElem>() : bare.Add<UIComponent>();
    }

    static UIComponent Add(SceneObject thing, string type)
    {
        foreach (var (start, add) in OfTemplates)
        {
            if (StartsWith(type, start)) return add(thing);
        }
        return thing.Add<UIComponent>();
    }

    static bool StartsWith(string type, string start) => type.StartsWith(start, StringComparison.Ordinal);
}
