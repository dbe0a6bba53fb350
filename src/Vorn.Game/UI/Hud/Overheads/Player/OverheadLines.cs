using System.Collections.Immutable;
using System.Numerics;
using LineType = Vorn.UI.ActorOverHeadComp.LineType;

namespace Vorn.UI;

/// <summary>Stacks the visible lines of a player's overhead upwards from the head.</summary>
sealed class OverheadLines(UICompInstance panel)
{
    const float buffImgX = -20, buffTxtX = 60;

    /// <summary>
    /// Indexed by <see cref="LineType"/>. The spacing is the distance from the visible line below, so 0 shares that line's
    /// height. Lengths are reference pixels.
    /// </summary>
    static readonly ImmutableArray<(string Id, float Spacing, float X)> Layout =
    [
        ("txt_hang", 25, 0),
        ("playerhudgrid", 25, 0),
        ("peak_img", 0, 0),
        ("ghtext", 25, 0),
        ("txt_server_name", 25, 0),
        ("img_honor", 60, 0),
        ("honor_txt", 0, 0),
        ("drop_2", 60, 0),
        ("drop_3", 0, 0),
        ("buff_img", 30, buffImgX),
        ("buff_txt", 0, buffTxtX),
        ("energy_img", 66, 0),
        ("svip_txt", 50, 0),
        ("img_svip", 10, 0),
    ];

    // Null for a line that the panel lacks; such a line takes no space.
    readonly UIComponent?[] elements = [.. Layout.Select(line => panel.GetElement(line.Id))];
    readonly bool[] lineShowState = new bool[(int)LineType.MAX];

    public static string IdOf(LineType line) => Layout[(int)line].Id;

    public bool IsShown(LineType line) => lineShowState[(int)line];

    public void SetShown(LineType line, bool show)
    {
        lineShowState[(int)line] = show;
        if (show) elements[(int)line]?.Show();
        else elements[(int)line]?.Hide();
    }

    /// <param name="head">In screen pixels.</param>
    public void SetPos(Vector2 head)
    {
        var (scale, height) = (UIRoot.ScaleFactorBaseOn720, 0f);
        for (var i = 0; i < elements.Length; i++)
        {
            if (!lineShowState[i] || elements[i] is not { } element) continue;
            height += Layout[i].Spacing;
            // The peak icon is a child of the name grid and moves with it.
            if (i == (int)LineType.peak_img) continue;
            var position = head + Vector2.Round(new Vector2(Layout[i].X, height) * scale);
            element.SetPosition(new Vector3(position, 0), adaptResolution: false, directly: true);
        }
    }
}
