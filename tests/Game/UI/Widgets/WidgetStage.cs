/*
 * Sets up a headless panel stage on which tests open widgets without the game's real assets. The
 * constructor installs one template bundle per widget style, then the style record that names
 * them, a font and two materials with their shader, and loads the templates last, when all of that
 * is in place. Tests then call Open to show elements and Tap to click them, and reach the
 * underlying stage, window and app through the properties. Disposing it disposes the panel stage
 * that owns them.
 */
using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>A panel stage with templates for all widgets, a font, and the materials "mat_bar" and "mat_image_gray".</summary>
sealed class WidgetStage : IDisposable
{
    /// <summary>A typical button with a text label.</summary>
    const string Button = """{ "Image": {}, "children": [{ "name": "label", "Text": { "size": 24 } }] }""";

    /// <summary>80 pixels wide at font size 20: fits 8 letters or 4 Chinese characters.</summary>
    const string Field = """
        {
          "Image": {}, "OverWriteInputField": { "label": "text", "placeholder": "hint" },
          "children": [
            { "name": "hint", "Text": {} },
            { "name": "text", "rect": { "size": [80, 44] }, "Text": { "size": 20 } }
          ]
        }
        """;

    /// <summary>
    /// Starts without templates, since the constructor installs its own set and calls LoadTemplates
    /// itself.
    /// </summary>
    readonly PanelStage panels = new(withTemplates: false);

    /// <summary>
    /// The cell is the JSON of the "button_item" template, so a test can give list items their own
    /// content. By default it is an empty object.
    /// </summary>
    public WidgetStage(string cell = "{}")
    {
        (string Name, string Json)[] templates =
        [
            ("image_1", "{}"), ("text_1", "{}"), ("scrollview_1", "{}"), ("rawimage_1", "{}"),
            ("button_0", Button), ("button_1", Button), ("button_item", cell), ("inputfield_1", Field),
        ];
        foreach (var (name, json) in templates)
        {
            Content.Install($"ui/style/{name}.bndl", (name, "template", Encoding.UTF8.GetBytes(json)));
        }
        // Quotes each name for the JSON list below, as in "image_1","text_1". Taking the names
        // from the same array keeps the record and the installed bundles in step.
        var names = string.Join(',', templates.Select(static template => $"\"{template.Name}\""));
        panels.InstallRecord("ui/styleconfig/style", nameof(StyleContent), $$"""{ "styleContentList": [{{names}}] }""");
        Content.Install("ui/fnt/fnt_main.bndl", ("fnt_main", "font", []));
        InstallMaterial("mat_image_gray");
        InstallMaterial("mat_bar");
        const string Numbers = """
            properties
              _Float0 float 0
              _Float1 float 0
              _Float3 float 0
              _Color3 color 0 0 0 0
            pass
            fragment
              void main() { result = tint; }
            """;
        // Registered under the name that the JSON in InstallMaterial refers to, so both materials
        // find it.
        App.RenderPipeline.Shaders.Add(Shader.Parse(Numbers, "Numbers"));
        panels.LoadTemplates();
    }

    public ContentStage Content => panels.Content;

    public GameStage Stage => panels.Stage;

    public HeadlessWindow Window => panels.Window;

    public App App => panels.App;

    /// <summary>Opens a panel with these elements and lets their assets load; see <see cref="PanelStage.Element"/>.</summary>
    public UICompInstance Open(params string[] elements)
    {
        // The panel is always called "bag", so a second call installs over the same name.
        panels.Install("bag", elements);
        var panel = panels.Open("bag");
        Stage.Step(frames: 3);
        return panel;
    }

    /// <summary>Opens a panel with one element.</summary>
    public T Open<T>(string type, string more = "") where T : UIComponent =>
        (T)Open(PanelStage.Element(type, "a", more)).GetElement("a")!;

    /// <summary>
    /// Presses and releases at one point, without a step of its own in between.
    /// </summary>
    public void Tap(float x, float y)
    {
        panels.Press(x, y);
        panels.Release(x, y);
    }

    public void Dispose() => panels.Dispose();

    /// <summary>
    /// Both materials differ only in name; they set no properties and keep the shader's defaults.
    /// </summary>
    void InstallMaterial(string name) =>
        Content.Install($"ui/mat/{name}.bndl", (name, "material", """{ "shader": "Numbers" }"""u8.ToArray()));
}
