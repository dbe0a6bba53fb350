using System.Numerics;

namespace Vorn.Engine;

// Controls that take an explicit area. They draw and handle input in the Draw pass only.
public sealed partial class Gui
{
    const float KnobWidth = 14;

    /// <summary>Pixels between a toggle's box and its text.</summary>
    const float BoxGap = 7;

    /// <summary>Pixels scrolled per mouse wheel notch.</summary>
    const float WheelStep = 60;

    static readonly Rect FullUv = new(0, 0, 1, 1);

    /// <summary>Stretches a texture over the area; null draws nothing.</summary>
    /// <param name="crop">Keeps the aspect ratio, fills the area and crops the overflow.</param>
    public void DrawTexture(Rect area, Texture? texture, bool crop = false)
    {
        if (drawing && texture.Exists()) batch.DrawTexture(texture, area, crop ? CropUv(texture, area) : FullUv, Color.White);
    }

    public void Label(Rect area, string text, GuiStyle? style = null)
    {
        style ??= Styles.Label;
        Box(area, style);
        Write(memory.NextId(ControlKind.Text), area, text, style);
    }

    /// <summary>Returns true once, when a touch that began on the button is released over it.</summary>
    public bool Button(Rect area, string text, GuiStyle? style = null)
    {
        style ??= Styles.Button;
        var control = memory.NextId(ControlKind.Button);
        var press = Touch(control, area);
        Box(area, style, active: press.Held, glow: press.Held ? 0.35f : 0);
        Write(control, area, text, style);
        return press.Tapped;
    }

    /// <inheritdoc cref="Button(Rect, string, GuiStyle?)"/>
    /// <param name="texture">Covers the button. If it is missing, a plain button is drawn.</param>
    public bool Button(Rect area, Texture? texture)
    {
        if (!texture.Exists()) return Button(area, "");
        var press = Touch(memory.NextId(ControlKind.Button), area);
        if (drawing) batch.DrawTexture(texture, area, FullUv, press.Held ? new Color(0.75f, 0.75f, 0.75f) : Color.White);
        return press.Tapped;
    }

    /// <summary>Returns the new state.</summary>
    public bool Toggle(Rect area, bool on, string text, GuiStyle? style = null)
    {
        style ??= Styles.Label;
        var control = memory.NextId(ControlKind.Toggle);
        if (Touch(control, area).Tapped) on = !on;
        var box = new Rect(area.X, area.Center.Y - (style.Size / 2f), style.Size, style.Size);
        Box(box, Styles.TextField);
        if (drawing && on) batch.Box(Inset(box, new Vector2(4)), 2, Styles.Accent);
        var textArea = Rect.Between(new Vector2(box.Right + BoxGap, area.Y), area.Max);
        Write(control, textArea, text, style, TextAnchor.MiddleLeft);
        return on;
    }

    /// <summary>Returns the new value.</summary>
    public float Slider(Rect area, float value, float from, float to)
    {
        var press = Touch(memory.NextId(ControlKind.Slider), area);
        if (!drawing) return value;
        var travel = area.Width - KnobWidth;
        if (press.Held) value = from + ((to - from) * Math.Clamp((press.Position.X - area.X - (KnobWidth / 2)) / travel, 0, 1));
        var left = travel * Math.Clamp((value - from) / (to - from), 0, 1);
        var knob = new Rect(area.X + left, area.Center.Y - (KnobWidth / 2), KnobWidth, KnobWidth);
        var line = new Rect(area.X, area.Center.Y - 2, area.Width, 4);
        batch.Box(line, 2, Styles.TextField.Edge);
        batch.Box(line with { Width = knob.Center.X - area.X }, 2, Styles.Accent);
        batch.Box(knob, (int)KnobWidth / 2, Styles.Label.Color);
        return value;
    }

    /// <summary>Blocks touches from reaching controls under the area. Returns true once when the area is tapped.</summary>
    public bool BlockTouches(Rect area) => Touch(memory.NextId(ControlKind.Cover), area).Tapped;

    /// <summary>Scrolls content taller than the area by dragging or mouse wheel. A drag does not count as a tap.</summary>
    /// <param name="offset">Scroll offset from the top, in pixels.</param>
    internal Press Scroll(Rect area, ref float offset, float length)
    {
        var control = memory.NextId(ControlKind.Scroll);
        var press = Touch(control, area);
        if (!drawing) return press;
        if (app.Input.Wheel != 0 && pointer.Find(app.Input.MousePosition) == control) offset -= app.Input.Wheel * WheelStep;
        var maxOffset = length - area.Height;
        offset = Math.Clamp(offset - press.Delta.Y, 0, Math.Max(0, maxOffset));
        if (press.Dragged) press = press with { Tapped = false };
        if (maxOffset <= 0) return press;
        var bar = Math.Max(area.Height * area.Height / length, 3 * KnobWidth);
        var thumb = new Rect(area.Right - 4, area.Y + ((area.Height - bar) * offset / maxOffset), 4, bar);
        batch.Box(thumb, 2, Styles.TextField.Edge);
        return press;
    }

    static Rect Inset(Rect area, Vector2 sides) => Rect.Between(area.Min + sides, area.Max - sides);

    /// <summary>UVs of the largest centred part of the texture that has the area's aspect ratio.</summary>
    static Rect CropUv(Texture texture, Rect area)
    {
        var aspectRatio = texture.Width * area.Height / (texture.Height * area.Width);
        var part = aspectRatio > 1 ? new Vector2(1 / aspectRatio, 1) : new Vector2(1, aspectRatio);
        return Rect.Between((Vector2.One - part) / 2, (Vector2.One + part) / 2);
    }

    Press Touch(ulong control, Rect area) => drawing ? pointer.Touch(control, Depth, area, batch.Matrix) : default;

    /// <param name="glow">Blend factor towards the accent colour, 0 to 1.</param>
    void Box(Rect area, GuiStyle style, bool active = false, float glow = 0)
    {
        if (!drawing || style.Fill.A <= 0) return;
        batch.Box(area, style.Radius, active ? Styles.Accent : style.Edge);
        var edge = style.Edge.A > 0 ? 1 : 0;
        batch.Box(Inset(area, new Vector2(edge)), style.Radius - edge, Color.Lerp(style.Fill, Styles.Accent, glow));
    }

    void Write(ulong control, Rect area, string text, GuiStyle style, TextAnchor? anchor = null)
    {
        if (!drawing || text == "") return;
        var inside = Inset(area, style.Padding);
        var laidOut = memory.StateOf(control).Text;
        var settings = style.For(inside.Size);
        laidOut.Populate(text, anchor is { } other ? settings with { Anchor = other } : settings);
        batch.Text(laidOut, inside.Min, style.Color);
    }
}
