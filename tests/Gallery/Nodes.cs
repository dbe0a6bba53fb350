/*
 * Builds the UI nodes of the gallery's pages in layers: PutImage and PutText add a component to a
 * node made by Put, and PutButton adds a SimpleButton to a node made by PutImage. The button polls
 * the mouse in each update and relies on that image being on its own object, since it tints it
 * there.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery;

/// <summary>Helpers that create UI nodes. Areas are in pixels from the parent's lower left corner.</summary>
static class Nodes
{
    public static Transform Put(this Transform parent, string name, Rect area)
    {
        var made = parent.Object.World.Create(name, parent);
        made.Layer = Layers.UI;
        var rect = made.Transform.MakeRect();
        // With anchors and pivot all at zero, Position is the lower left corner and SizeDelta the
        // whole size: the area (60, 48, 110, 60) gives position (60, 48) and size (110, 60).
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = Vector2.Zero;
        rect.Position = area.Min;
        rect.SizeDelta = area.Size;
        return made.Transform;
    }

    public static Image PutImage(
        this Transform parent, string name, Rect area, Sprite? sprite, ImageType type = ImageType.Simple)
    {
        var image = parent.Put(name, area).Object.Add<Image>();
        image.Sprite = sprite;
        image.ImageType = type;
        return image;
    }

    public static Text PutText(
        this Transform parent, Rect area, int size, string content, TextAnchor anchor = TextAnchor.UpperLeft)
    {
        var text = parent.Put("text", area).Object.Add<Text>();
        text.Font = Font.BuiltIn;
        text.Size = size;
        text.Content = content;
        text.Anchor = anchor;
        text.Color = Palette.Ink;
        return text;
    }

    public static SimpleButton PutButton(this Transform parent, string name, Rect area, Action tapped)
    {
        var image = parent.PutImage(name, area, Art.Common("button"), ImageType.Sliced);
        var tap = image.Object.Add<SimpleButton>();
        tap.Tapped += tapped;
        return tap;
    }
}

/// <summary>A minimal button: raises an event on click and darkens its image while pressed.</summary>
sealed class SimpleButton : Component
{
    static readonly Color Pressed = new(0.85f, 0.85f, 0.85f);

    bool held;

    public event Action? Tapped;

    protected override void OnUpdate()
    {
        var inside = Transform.Rect!.Area.Contains(Transform.ToLocalPoint(new Vector3(App.Input.MousePosition, 0)).Xy());
        // Only a press that begins inside arms the button. Dragging out and releasing there
        // disarms it without a tap, and a press that begins outside never taps, even if it is
        // released inside.
        if (App.Input.MouseDown) held = inside;
        if (App.Input.MouseUp && held)
        {
            held = false;
            if (inside) Tapped?.Invoke();
        }
        Object.Get<Image>()!.Color = held && inside ? Pressed : Color.White;
    }
}
