using System.Collections.Immutable;
using System.Numerics;
using Vorn.Core;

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
        panel.GetElement(TextId)?.SetText((int)textId);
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

    void OnLoaded(string name, UICompInstance loaded, int? index)
    {
        (panel, LoadDone) = (loaded, true);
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
        box.SetPosition(position.X, position.Y, adaptRelolution: false, directly: true);
    }
}
