/*
 * Places a panel as a whole and passes panel-wide changes on to its elements. A panel with its own
 * canvas moves by storing an offset that its elements then take up, while a nested panel moves
 * through its game object. SetGOPos and SetParent go through Postpone and wait for the panel to
 * load; the rest are not queued and act on whatever object, canvas and elements exist at that
 * moment.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Panel-wide position, scale, colour and sorting order.</summary>
public sealed partial class UICompInstance
{
    Transform? parentTrans;
    Rect panelArea;
    /// <summary>
    /// 0 means not set, so PanelOrder falls back to the description: with 5 there it returns 5, and
    /// after SetCanvasSortingOrder(8) it returns 8.
    /// </summary>
    int panelOrder;

    /// <summary>Offset applied to the elements of a full panel.</summary>
    public Vector3 PanelPosition { get; set; }

    public Vector3 PanelScale { get; set; } = Vector3.One;

    public Color PanelColor { get; set; } = Color.White;

    /// <summary>Clip rectangle for effects; all zero disables clipping.</summary>
    public Rect PanelArea
    {
        get => panelArea;
        set
        {
            // Stored before the elements are told, so that a refresh which reads PanelArea gets
            // the new rectangle.
            panelArea = value;
            SetEffectRect();
        }
    }

    /// <summary>Sorting order; higher values are drawn on top.</summary>
    public int PanelOrder => panelOrder != 0 ? panelOrder : panelData?.panelOrder ?? 0;

    [ForScripts]
    public void SetGOPos(Vector2 pos)
    {
        if (Postpone(CompChangeReq.SetGOPos(pos))) return;
        if (hasSelfCanvas)
        {
            // The setter only stores the offset; the elements move when UpdatePosition runs on
            // them, so it must come second.
            PanelPosition = new Vector3(pos, 0);
            foreach (var element in elemList) element.UpdatePosition();
        }
        else if (gameObject.Exists())
        {
            gameObject.Transform.Position = new Vector3(GetPositionRelatedToEnableParent(new Vector3(pos, 0)), 0);
        }
    }

    [ForScripts]
    public Vector2 GetGOPos() => gameObject.Exists() ? gameObject.Transform.Position.Xy() : Vector2.Zero;

    /// <summary>Only affects a nested panel that has finished loading.</summary>
    [ForScripts]
    public void SetLocalPosition(Vector2 pos)
    {
        if (!hasSelfCanvas && gameObject.Exists()) gameObject.Transform.LocalPosition = new Vector3(pos, 0);
    }

    public void SetOffsetPos(Vector2 pos) => _ = pos;

    /// <summary>Subtracts the off-screen offset from a position if the parent is currently hidden.</summary>
    public Vector2 GetPositionRelatedToEnableParent(Vector3 originPos)
    {
        // A null or destroyed parent counts as visible. If the offset were (5000, 0), a parent at
        // x 5200 would count as hidden, and (5300, 40) would become (300, 40).
        var isParentHidden = parentTrans?.Object.Exists() == true && parentTrans.Position.X >= UIManager.UI_SHOW_HIDE_DETAL.X;
        return originPos.Xy() - (isParentHidden ? UIManager.UI_SHOW_HIDE_DETAL : Vector2.Zero);
    }

    [ForScripts]
    public void SetParent(Transform? parent)
    {
        if (Postpone(CompChangeReq.SetParent(parent))) return;
        // Remembered even when there is no game object, because GetPositionRelatedToEnableParent
        // reads it.
        parentTrans = parent;
        if (!gameObject.Exists()) return;
        gameObject.Transform.SetParent(parent);
        gameObject.Transform.LocalScale = Vector3.One;
    }

    [ForScripts]
    public void SetCanvasSortingOrder(int CanvasDepth)
    {
        panelOrder = CanvasDepth;
        // Effects go one step above the panel's canvas: depth 8 gives them 9.
        foreach (var element in elemList) element.SetCompEffectOrder(CanvasDepth + 1);
        if (compCanvas != null) compCanvas.SortingOrder = CanvasDepth;
    }

    [ForScripts]
    public void ChangeCanvasCamer(UIRoot.ECameraType type) // sic
    {
        if (compCanvas != null) UIRoot.Instance.SetCameraType(type, compCanvas);
    }

    public void SetEffectRect()
    {
        foreach (var element in elemList) element.UpdateDynDfffectArea();
    }

    public void ChangeEffectShow(bool toShow)
    {
        foreach (var element in elemList)
        {
            if (toShow) element.EffectActive();
            else element.EffectDeactive();
        }
    }

    public void ChangeLanguage()
    {
        foreach (var element in elemList) element.RereadTextCompText();
    }
}
