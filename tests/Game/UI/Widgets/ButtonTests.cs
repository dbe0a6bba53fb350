/*
 * Checks how ButtonView turns its state into a sprite, a label colour and material values, and how
 * a masked image gets its stencil values. A button without a material keeps one number as its
 * state, while one with a material keeps it in that material's floats. The presets map state
 * numbers to sprites, so most assertions read the state back through the sprite name.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using Status = Vorn.UI.ButtonView.ButtonStatus;

namespace Vorn.Game.Tests;

public sealed class ButtonTests : IDisposable
{
    /// <summary>
    /// Ids 0, 2 and -1 have presets. Only -1 sets a text colour, which tells it apart from 2, as
    /// both use the blue sprite.
    /// </summary>
    const string Presets = """
        "presetDataList": [
          { "presetId": 0, "spriteName": "tex_a/red" }, { "presetId": 2, "spriteName": "tex_a/blue" },
          { "presetId": -1, "spriteName": "tex_a/blue", "textColor": "#00ff00" }
        ]
        """;

    readonly WidgetStage stage = new();

    public void Dispose() => stage.Dispose();

    static string Image(string material = "") =>
        $$""" "imageCompData": { "isInited": true, "color": "#ffffff", "matName": "{{material}}" }, {{Presets}} """;

    [Fact]
    public void A_button_shows_its_states()
    {
        var button = stage.Open<ButtonView>("button_1", Image());
        var (picture, label) = (button.Object.Get<Image>()!, button.Object.GetAll<Text>()[0]);
        Assert.Equal(("red", 24), (picture.Sprite?.Name, label.Size));
        button.SetGreyImage();
        // The green label shows that the grey look comes from preset -1. It changes only the
        // appearance and does not disable the button.
        Assert.Equal(("blue", new Color(0, 1, 0), false), (picture.Sprite?.Name, label.Color, button.IsInDisableState()));
        button.SetNormalImage();
        button.SetText("走");
        Assert.Equal(("red", "走"), (picture.Sprite?.Name, label.Content));
        // Without a material, a single number encodes the state.
        button.SetMatValue("_Float1", 2.7f);
        Assert.Equal("blue", picture.Sprite?.Name);
        button.SetMatValue("_Float0", -1);
        Assert.False(button.IsInDisableState());
        button.SetMatValue("_Float1", (int)Status.disable);
        Assert.True(button.IsInDisableState());
        // Setting _Float0 clears the disabled state that was set through _Float1, since both names
        // write the same number here.
        button.SetMatValue("_Float0", (int)Status.normal);
        Assert.Equal(("red", false), (picture.Sprite?.Name, button.IsInDisableState()));
    }

    [Fact]
    public void Button_state_is_stored_in_an_unshared_material()
    {
        var panel = stage.Open(
            PanelStage.Element("button_0", "a", Image("mat_bar")), PanelStage.Element("button_0", "b", Image("mat_bar")));
        stage.Stage.Step(frames: 3);
        var (button, other) = (panel.GetButtonViewByID("a")!, panel.GetButtonViewByID("b")!);
        // The position in the array is the number of the float, and unUsedFloat leaves a value
        // alone: _Float0 stays 0, _Float1 becomes 2 and _Float3 becomes 5. The 2 also selects the
        // blue preset.
        button.SetButtonStyleProp([ButtonView.unUsedFloat, 2, ButtonView.unUsedFloat, 5, 0, 0, 0, 99]);
        Assert.Equal("0 2 5 blue", Appearance(button));
        Assert.Equal("0 0 0 red", Appearance(other));
        button.SetMatValue([-1]);
        Assert.True(button.IsInDisableState());
        Assert.True(other.SetCheckBox(true));
        // Checking the box stores 1 in _Float1. No preset has that id, so the sprite stays red.
        Assert.Equal("0 1 0 red", Appearance(other));
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        // Destroying the panel must give back every hold that its two buttons had on the material
        // bundle.
        Assert.Equal(0, MaterialLab.Instance.GetResLoader("ui/mat/mat_bar.bndl")!.RefCount);

        static string Appearance(ButtonView button)
        {
            var material = button.GetImageMaterial()!;
            var numbers = new[] { "_Float0", "_Float1", "_Float3" }.Select(material.GetFloat);
            return $"{string.Join(' ', numbers)} {button.Object.Get<Image>()!.Sprite?.Name}";
        }
    }

    [Fact]
    public void Masked_image_keeps_its_own_material_with_the_stencil_values_of_the_mask()
    {
        var canvas = stage.App.World.Create("canvas");
        canvas.Add<Canvas>();
        var frame = stage.App.World.Create("frame", canvas.Transform);
        frame.Add<Image>();
        frame.Add<Mask>();
        var image = stage.App.World.Create("image", frame.Transform).Add<MaskImage>();
        var own = image.Material = new Material(stage.App.RenderPipeline.Shaders.Find("Interface")!);
        stage.Stage.Step();
        // The stencil values are written into the assigned material itself, so code that holds it
        // keeps changing what is drawn.
        Assert.Same(own, image.MaterialForRendering);
        Assert.Equal((1, 3), (own.GetFloat("_Stencil"), own.GetFloat("_StencilComp")));
        image.Material = null;
        Assert.Equal(1, image.MaterialForRendering!.GetFloat("_Stencil"));
        // Without its own material the image still renders with stencil 1, but the shared default
        // must stay at 0, or graphics outside the mask would be affected too.
        Assert.Equal(0, stage.App.RenderPipeline.DefaultMaterial.GetFloat("_Stencil"));
    }
}
