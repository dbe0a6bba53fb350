using System.Collections.Immutable;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The tutorial's text box, with an arrow towards the element that it explains.</summary>
public sealed class GuideTextView
{
    const string PanelId = "guide_word_view", BoxId = "bg_img", TextId = "guide_txt";

    /// <summary>In the order of <see cref="GuideTextDirection"/>.</summary>
    static readonly ImmutableArray<string> ArrowIds = ["left_arrow", "right_arrow", "up_arrow", "down_arrow"];

    UICompInstance? panel;
    // What to show once the panel has loaded.
    (int m_panelOrder, UIComponent? m_uiElem, uint m_textId, GuideTextDirection m_direction)? pending;

    public GuideTextView(int panelOrder, UIComponent? uiElem, uint textId, GuideTextDirection direction)
    {
        pending = (panelOrder, uiElem, textId, direction);
        panel = UICompInstanceManager.Instance.RequestRes(PanelId, OnLoaded, needSelfCanvas: true);
    }

    public bool LoadDone { get; private set; }

    public float ArrowWidth { get; private set; }

    /// <summary>While the panel loads, the first request is kept until <see cref="Hide"/> withdraws it.</summary>
    public void Show(int panelOrder, UIComponent? uiElem, uint textId, GuideTextDirection direction)
    {
        if (panel == null || uiElem == null) return;
        if (!LoadDone)
        {
            pending ??= (panelOrder, uiElem, textId, direction);
            return;
        }
        if (panel.GetElement(TextId) is { } label) SetText(label, (int)textId);
        if (Enum.IsDefined(direction))
        {
            for (var i = 0; i < ArrowIds.Length; i++) panel.SetIDActive(ArrowIds[i], i + 1 == (int)direction);
            if (panel.GetElement(BoxId) is { } box) PlaceBeside(box, uiElem, direction);
        }
        panel.SetCanvasSortingOrder(panelOrder);
        panel.Show();
    }

    public void Hide()
    {
        pending = null;
        panel?.Hide();
    }

    public void Recycle()
    {
        panel?.Recycle();
        panel = null;
    }

    public void Destroy()
    {
        Recycle();
        LoadDone = false;
    }

    /// <summary>Also changes the description, from which the text is read again after a change of language.</summary>
    static void SetText(UIComponent label, int textId)
    {
        label.Data.textCompData?.textId = textId;
        label.SetText(textId);
    }

    void OnLoaded(string name, UICompInstance loaded, int? index)
    {
        panel = loaded;
        LoadDone = true;
        loaded.Hide();
        ArrowWidth = loaded.GetElement(ArrowIds[0])?.GetSize().X ?? 0;
        if (pending is var (order, element, textId, direction)) Show(order, element, textId, direction);
        pending = null;
    }

    void PlaceBeside(UIComponent box, UIComponent element, GuideTextDirection direction)
    {
        var (size, pivot, gap) = (element.GetSize(), element.GetPivot(), (box.GetSize() / 2) + new Vector2(ArrowWidth));
        var (after, before) = ((size * (Vector2.One - pivot)) + gap, (size * pivot) + gap);
        var offset = direction switch
        {
            GuideTextDirection.Left => new Vector3(after.X, 0, 0),
            GuideTextDirection.Right => new Vector3(-before.X, 0, 0),
            GuideTextDirection.Up => new Vector3(0, after.Y, 0),
            _ => new Vector3(0, -before.Y, 0),
        };
        var position = element.GetPosition(true) + offset;
        // Above or below an element at the screen's edge, the box moves in, and the arrow stays with the element.
        var margin = box.GetSize().X / 2;
        var x = offset.X == 0 ? Math.Max(margin, Math.Min(position.X, App.Current.Screen.Width - margin)) : position.X;
        // While the panel opens, its elements are parked off screen, and the text would not follow the box from there.
        var isOpen = panel!.Status > UICompInstance.PanelStatus.ResLoaded;
        box.SetPosition(x, position.Y, adaptResolution: false, directly: isOpen);
        if (panel.GetElement(ArrowIds[(int)direction - 1]) is not { } arrow) return;
        arrow.ResetPosition(directly: false);
        arrow.SetDeltaPosition(position.X - x, null);
    }
}
