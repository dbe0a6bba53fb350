using System.Globalization;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The icons of the fruit that an actor bears.</summary>
public sealed class FruitOverHeadComp() : HUDUIComp("fruithud")
{
    public override void Hide()
    {
        Park();
        base.Hide();
    }

    public override void OnRecycle()
    {
        Park();
        base.OnRecycle();
    }

    private protected override void SetData(UICompInstance panel, Actor owner) => SetFruit();
}

/// <summary>Shows a single fruit in the large icon, and several fruits in the four small slots.</summary>
static class FruitIcons
{
    const string IconId = "fruit_icon";
    const int SlotCount = 4;

    public static void Show(UICompInstance panel, int fruitIndex)
    {
        var keys = FruitTable.GetFruitEContStringByID(fruitIndex, "fruit").JsonSimpleDecode() ?? [];
        SetIcon(panel, IconId, keys is [var only] ? only : null);
        for (var slot = 0; slot < SlotCount; slot++)
        {
            SetIcon(panel, $"{IconId}{slot + 1}", keys.Length > 1 ? keys.ElementAtOrDefault(slot) : null);
        }
    }

    /// <param name="key">A row of the fruit image table. Null, 0 or anything but a number hides the icon.</param>
    static void SetIcon(UICompInstance panel, string elementId, string? key)
    {
        if (int.TryParse(key, CultureInfo.InvariantCulture, out var row) && row != 0)
        {
            panel.SetImageSpriteByID(elementId, (int)FruitTable.GetFruitImageEContByID(row, "fruitImg"));
        }
        else
        {
            panel.SetIDActive(elementId, false);
        }
    }
}
