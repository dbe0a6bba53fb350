using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>How the sign-in pages look: ink on rice paper. All places are those of a screen of 720 x 1280 pixels.</summary>
sealed class SignInLook
{
    public static readonly Color Ink = new(0.149f, 0.192f, 0.227f);
    public static readonly Color WetInk = new(0.365f, 0.424f, 0.447f);
    public static readonly Color Paper = new(0.957f, 0.925f, 0.859f);
    public static readonly Color WornPaper = new(0.886f, 0.827f, 0.706f);
    public static readonly Color Cinnabar = new(0.710f, 0.263f, 0.184f);
    public static readonly Color LightCinnabar = new(0.878f, 0.541f, 0.412f);
    public static readonly Color Jade = new(0.290f, 0.510f, 0.443f);

    /// <summary>The middle of the screen, from which the reference screen counts.</summary>
    const float Middle = 640;

    readonly Gui gui = App.Current.Gui;
    readonly LoadingBackground background = new();
    readonly Texture2D? tile = LoadingResources.Picture(ResourcesPath.surebg);
    readonly Texture2D? board = LoadingResources.Picture("SignIn/board");
    readonly Texture2D? seal = LoadingResources.Picture("SignIn/seal");
    readonly GuiStyle text = new();
    readonly GuiStyle box = new();
    readonly GuiStyle field = new() { Fill = Paper, Edge = WetInk, Color = Ink, Anchor = TextAnchor.MiddleLeft };
    ReferenceScreen screen;

    public SignInLook() => gui.Styles.Accent = Jade;

    /// <summary>The screen may have changed since the last pass.</summary>
    public void Begin()
    {
        screen = ReferenceScreen.Whole;
        background.Lay(screen);
        background.Draw(gui);
    }

    public void Write(
        Rect area, string words, int size, Color color, TextAnchor anchor = TextAnchor.MiddleCenter, bool bold = false)
    {
        (text.Size, text.Color, text.Anchor, text.Bold) = (screen.FontSize(size), color, anchor, bold);
        gui.Label(Place(area), words, text);
    }

    public void WriteLeft(float x, float y, string words, int size, Color color, bool bold = false) =>
        Write(new Rect(x, y, 260, size * 1.5f), words, size, color, TextAnchor.MiddleLeft, bold);

    public void Fill(Rect area, Color color, int radius = 10)
    {
        (box.Fill, box.Radius) = (color, (int)(radius * screen.ScaleX));
        gui.Label(Place(area), "", box);
    }

    /// <summary>A sheet of paper with a title on its upper edge.</summary>
    public void Board(string title)
    {
        gui.Picture(Place(new Rect(50, 450, 620, 700)), board);
        Write(new Rect(260, 452, 200, 40), title, 24, Paper, bold: true);
    }

    /// <summary>A stamp with one character.</summary>
    public void Seal(float x, float y, float size, string character)
    {
        var area = new Rect(x, y, size, size);
        gui.Picture(Place(area), seal);
        Write(area, character, (int)(size * 0.6f), Paper, bold: true);
    }

    public bool Button(float x, float y, string label, bool enabled = true, float width = 180)
    {
        var area = new Rect(x, y, width, width * 0.28f);
        gui.Tint = enabled ? Color.White : Color.White.WithAlpha(0.45f);
        var pressed = gui.Button(Place(area), tile);
        Write(area, label, (int)(width / 7.5f), Color.White, bold: true);
        gui.Tint = Color.White;
        return pressed && enabled;
    }

    /// <summary>A button that is nothing but its text.</summary>
    public bool Link(Rect area, string label, Color color)
    {
        Write(area, label, 20, color);
        return gui.Cover(Place(area));
    }

    /// <summary>One of several cards, of which one is chosen.</summary>
    /// <param name="below">How far under the card's middle its label stands, to leave room for a picture.</param>
    public bool Choice(Rect card, string label, bool chosen, float below = 0)
    {
        Fill(card, chosen ? Jade : WornPaper);
        Write(card with { Y = card.Y + below }, label, 22, chosen ? Paper : Ink, bold: true);
        return Tapped(card);
    }

    public bool Tapped(Rect area) => gui.Cover(Place(area));

    /// <param name="hint">Stands in the field while that is empty.</param>
    public string Field(Rect area, string value, string hint, bool password = false)
    {
        var place = Place(area);
        (field.Size, field.Radius) = (screen.FontSize(22), (int)(8 * screen.ScaleX));
        field.Padding = new System.Numerics.Vector2(16, 8) * screen.ScaleX;
        value = gui.TextField(place, value, field, password);
        if (value == "" && App.Current.Input.Composed == "")
        {
            Write(area with { X = area.X + 20, Width = area.Width - 20 }, hint, 20, WetInk.WithAlpha(0.7f), TextAnchor.MiddleLeft);
        }
        return value;
    }

    public void Unload()
    {
        background.Unload();
        foreach (var picture in (Texture2D?[])[tile, board, seal]) picture?.Destroy();
    }

    Rect Place(Rect area) => screen.Place(area.X, area.Y - Middle, area.Width, area.Height);
}
