using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The elements of one main screen icon, with their touch areas.</summary>
sealed class IconElements
{
    const float CaptionLineSpacing = 0.75f;

    readonly UICompInstance panel;
    readonly BaseDelegate<string, Vector2> onPress, onRelease;

    public IconElements(IconTemplates templates, BaseDelegate<string, Vector2> onPress, BaseDelegate<string, Vector2> onRelease)
    {
        panel = templates.Panel;
        this.onPress = onPress;
        this.onRelease = onRelease;

        BgElem = templates.Instantiate(templates.demoBgElemData, parent: null);
        IconElem = templates.Instantiate(templates.demoIconElemData, BgElem);
        NameElem = templates.Instantiate(templates.demoNameElemData, BgElem);
        if (templates.demoTimeBgElemData is { } timeBg) TimeBgElem = templates.Instantiate(timeBg, BgElem);
        TimeElem = templates.Instantiate(templates.demoTimeElemData, BgElem);
        if (NameElem.textComp is { } caption)
        {
            caption.LineSpacing = CaptionLineSpacing;
            caption.Anchor = TextAnchor.UpperCenter;
            caption.Wrap = true;
        }
    }

    public UIComponent BgElem { get; }

    public UIComponent IconElem { get; }

    public UIComponent NameElem { get; }

    public UIComponent TimeElem { get; }

    public UIComponent? TimeBgElem { get; }

    /// <summary>In pixels from the anchor. Cannot be set while the icon is hidden.</summary>
    public Vector2 Position
    {
        get => BgElem.GetPosition(false).Xy();
        set => BgElem.SetPosition(value.X, value.Y, adaptResolution: false, directly: true);
    }

    /// <summary>Shows the elements and gives them the ids by which the tutorial finds the function's icon.</summary>
    public void Assign(uint funcId, Vector2 anchor, Vector2 position)
    {
        BgElem.Data.customId = string.Create(CultureInfo.InvariantCulture, $"{IconTemplates.Background}@{funcId}");
        IconElem.Data.customId = string.Create(CultureInfo.InvariantCulture, $"btn_demo_icon@{funcId}");
        if (BgElem.Data.rtCompData is { } rect) rect.anchorMin = rect.anchorMax = anchor;
        Show();
        BgElem.ResetInPlace();
        IconElem.ResetInPlace();
        Position = position;
        panel.RegistButtonTrigger(IconElem.CustomID, MainIconManager.TouchLevel, null);
        panel.RegistButtonTrigger(BgElem.CustomID, MainIconManager.TouchLevel, onPress, OnRelease: onRelease);
    }

    public void Release()
    {
        panel.UnregistTrigger(IconElem.CustomID);
        panel.UnregistTrigger(BgElem.CustomID);
        BgElem.Data.customId = IconElem.Data.customId = "";
        IconElem.HidePoint();
        Hide();
    }

    public void Show()
    {
        BgElem.Show();
        IconElem.Show();
    }

    /// <summary>The children leave the screen with their parent, but the image has a touch area of its own.</summary>
    public void Hide()
    {
        BgElem.Hide();
        IconElem.Hide();
    }
}
