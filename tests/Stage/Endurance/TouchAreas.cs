using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>Lists what a user can touch at the moment, without knowing any panel.</summary>
static class TouchAreas
{
    /// <summary>The active areas on the screen that no open page covers.</summary>
    public static List<UITriggerAera> Reachable()
    {
        var selection = PrivateField.Of<UISelection?>(InputManager.Instance);
        if (selection == null) return [];
        var (screen, front) = (App.Current.Screen, selection.FindMaxLevel());
        return
        [
            .. PrivateField.Of<Dictionary<int, List<UITriggerAera>>>(selection).Values.SelectMany(static level => level)
                .Where(area => area is { IsActive: true, PanelCid: not null })
                .Where(area => UISelectionDepth.GetCanvasGrade(area.Level) <= front)
                .Where(area => Middle(area) is { X: >= 0, Y: >= 0 } point && point.X < screen.Width && point.Y < screen.Height),
        ];
    }

    public static Vector2 Middle(UITriggerAera area) => (area.RectMin + area.RectMax) / 2;

    /// <summary>Such as "bag_view/close".</summary>
    public static string Name(UITriggerAera area) => $"{area.PanelCid}/{area.ElementCid}";
}
