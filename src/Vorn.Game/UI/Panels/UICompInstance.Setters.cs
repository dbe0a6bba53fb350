/*
 * Changes the content, look and placement of single elements, found by custom id. A typical setter
 * packs its arguments into a CompChangeReq and offers it to Postpone, which queues it until
 * IsLoaded is true; otherwise the setter finds the element and changes it at once. ApplyCacheReq
 * later empties the queue and applies the requests to this panel. IsLoaded must be true by then,
 * since a setter called during the replay would otherwise queue its change again. Ids are looked
 * up only when a change takes effect, so a setter can be called before its element exists.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

// Setters that address elements by custom id. While the panel is loading, changes are queued in PendingChanges. A change to a
// missing element, or to an element of the wrong type, is ignored.
public sealed partial class UICompInstance
{
    /// <summary>Sentinel for <see cref="SetPos"/> that keeps the current coordinate.</summary>
    const float KeepCoordinate = 16777215;

    /// <summary>
    /// The request carries adaptResolution along with the position, so a delayed change keeps the
    /// caller's choice.
    /// </summary>
    [ForScripts]
    public void SetPosByID(string? id, Vector2 pos, bool adaptResolution)
    {
        if (Postpone(CompChangeReq.SetPosByID(id, pos, adaptResolution))) return;
        GetElement(id)?.SetPosition(new Vector3(pos, 0), adaptResolution, directly: false);
    }

    [ForScripts]
    public void SetTextByID(string? id, string? text)
    {
        if (!Postpone(CompChangeReq.SetTextByID(id, text))) Find<TextView>(id)?.SetText(text);
    }

    /// <summary>
    /// Hands the number to the view's own overload, so turning it into text is left to TextView.
    /// </summary>
    [ForScripts]
    public void SetTextByID(string? id, int textID)
    {
        if (!Postpone(CompChangeReq.SetTextByID(id, textID))) Find<TextView>(id)?.SetText(textID);
    }

    /// <summary>
    /// Goes through ShowImage, so a hidden image is also shown, even if the path is null.
    /// </summary>
    [ForScripts]
    public void SetImageSpriteByID(string? id, string? imgPath)
    {
        if (!Postpone(CompChangeReq.SetImageSpriteByID(id, imgPath))) ShowImage(Find<ImageView>(id), imgPath);
    }

    [ForScripts]
    public void SetImageSpriteByID(string? id, int imgID)
    {
        if (!Postpone(CompChangeReq.SetImageSpriteByID(id, imgID))) ShowImage(Find<ImageView>(id), imgID);
    }

    /// <summary>
    /// Shows the button as well as changing its image, as SetImageSpriteByID does for an ImageView.
    /// </summary>
    [ForScripts]
    public void SetButtonSpriteByID(string? id, string? imgPath)
    {
        if (!Postpone(CompChangeReq.SetButtonSpriteByID(id, imgPath))) ShowImage(Find<ButtonView>(id), imgPath);
    }

    [ForScripts]
    public void SetButtonSpriteByID(string? id, int imgID)
    {
        if (!Postpone(CompChangeReq.SetButtonSpriteByID(id, imgID))) ShowImage(Find<ButtonView>(id), imgID);
    }

    /// <summary>
    /// Accepts any kind of element and makes no Show call, unlike SetImageSpriteByID.
    /// </summary>
    [ForScripts]
    public void SetImageSprite(string? id, Sprite? sp)
    {
        if (!Postpone(CompChangeReq.SetImageSprite(id, sp))) GetElement(id)?.SetImage(sp);
    }

    [ForScripts]
    public void SetAngle(string? id, Vector3 angle)
    {
        if (!Postpone(CompChangeReq.SetAngle(id, angle))) GetElement(id)?.SetAngle(angle);
    }

    [ForScripts]
    public void SetScaleByID(string? id, Vector2 scale)
    {
        // The third component is 1 so that depth stays unscaled: (2, 0.5) becomes (2, 0.5, 1).
        if (!Postpone(CompChangeReq.SetScaleByID(id, scale))) GetElement(id)?.SetScale(new Vector3(scale, 1), isTemp: false);
    }

    /// <summary>
    /// The value is passed on as it is, with no clamping at this level.
    /// </summary>
    [ForScripts]
    public void SetAlphaByID(string? id, float alpha)
    {
        if (!Postpone(CompChangeReq.SetAlphaByID(id, alpha))) GetElement(id)?.SetAlpha(alpha);
    }

    [ForScripts]
    public void SetColor(string? id, Color col)
    {
        if (!Postpone(CompChangeReq.SetColor(id, col))) GetElement(id)?.SetColor(col, isTemp: false);
    }

    /// <summary>Sets the content of an item button; see <see cref="ItemProps"/>.</summary>
    [ForScripts]
    public void SetItemICon(string? id, int[]? itemProps)
    {
        if (Postpone(CompChangeReq.SetItemICon(id, itemProps))) return;
        // hasSelfCanvas is read when the change takes effect, not when it is queued.
        Find<ButtonView>(id)?.SetItemIcons(itemProps, isInDyn: !hasSelfCanvas);
    }

    [ForScripts]
    public void SetItemIConSelected(string? id, int selectedProp)
    {
        if (Postpone(CompChangeReq.SetItemIConSelected(id, selectedProp))) return;
        Find<ButtonView>(id)?.SetItemIconsSelected(selectedProp);
    }

    /// <summary>
    /// The array is not checked here; null reaches the view too.
    /// </summary>
    [ForScripts]
    public void SetRawImageProp(string? id, int[]? props)
    {
        if (!Postpone(CompChangeReq.SetRawImageProp(id, props))) Find<RawImageView>(id)?.SetRawImageProp(props);
    }

    [ForScripts]
    public void SetButtonProp(string? id, float[]? buttonProp)
    {
        if (!Postpone(CompChangeReq.SetButtonProp(id, buttonProp))) Find<ButtonView>(id)?.SetButtonStyleProp(buttonProp);
    }

    [ForScripts]
    public void SetButtonText(string? id, string? compContent)
    {
        if (!Postpone(CompChangeReq.SetButtonText(id, compContent))) Find<ButtonView>(id)?.SetText(compContent);
    }

    [ForScripts]
    public void SetButtonTextByID(string? id, int contentID)
    {
        if (!Postpone(CompChangeReq.SetButtonTextByID(id, contentID))) Find<ButtonView>(id)?.SetText(contentID);
    }

    /// <summary>
    /// Acts only on a ProgressBarElem; SetImgProgress is the counterpart for an ImageView. Neither
    /// clamps the value here.
    /// </summary>
    [ForScripts]
    public void SetProgress(string? id, float progress)
    {
        if (!Postpone(CompChangeReq.SetProgress(id, progress))) Find<ProgressBarElem>(id)?.SetPercent(progress, gently: false);
    }

    [ForScripts]
    public void SetImgProgress(string? id, float progress)
    {
        if (!Postpone(CompChangeReq.SetImgProgress(id, progress))) Find<ImageView>(id)?.SetLocalPercent(progress);
    }

    public void SetInTextCharNumInLine(string? id, int num)
    {
        if (!Postpone(CompChangeReq.SetInTextCharNumInLine(id, num))) Find<TextView>(id)?.SetCharNumInLine(num);
    }

    /// <summary>
    /// Passes the whole array to the view, whereas SetGradientColor splits its array into four
    /// corner colours and calls another overload.
    /// </summary>
    public void SetTexGradientByID(string? id, string[]? ids) // sic
    {
        if (!Postpone(CompChangeReq.SetTextGradientByID(id, ids))) Find<TextView>(id)?.SetGradient(ids);
    }

    public void SetTextOutLineByID(string? id, uint outlineId)
    {
        if (!Postpone(CompChangeReq.SetTextOutLineByID(id, outlineId))) Find<TextView>(id)?.SetOutline(outlineId);
    }

    public void SetTextFontSizeByID(string? id, int num)
    {
        if (!Postpone(CompChangeReq.SetTextFontSizeByID(id, num))) Find<TextView>(id)?.SetFontSize(num);
    }

    /// <summary>
    /// Works on any kind of element, as no view type is asked for.
    /// </summary>
    public void SetChangeState(string? id, int state)
    {
        if (!Postpone(CompChangeReq.SetChangeStateByID(id, state))) GetElement(id)?.SetChangeState(state);
    }

    public void SetButtonRTopText(string? id, string? compContent)
    {
        if (!Postpone(CompChangeReq.SetButtonRTopText(id, compContent))) Find<ButtonView>(id)?.SetRightTopText(compContent);
    }

    public void SetButtonOrderText(string? id, string? compContent)
    {
        if (!Postpone(CompChangeReq.SetButtonOrderText(id, compContent))) Find<ButtonView>(id)?.SetOrderText(compContent);
    }

    public void SetEffect(string? id, int[]? effectArray)
    {
        if (!Postpone(CompChangeReq.SetEffect(id, effectArray))) GetElement(id)?.CreateDynamicUIEffect(effectArray);
    }

    public void SetAlignment(string? id, int value)
    {
        // The cast does not check the number, so callers must pass a value that TextAnchor
        // defines.
        if (!Postpone(CompChangeReq.SetAlignment(id, value))) Find<TextView>(id)?.SetAlignment((TextAnchor)value);
    }

    public void SetTextEmojiSize(string? id, float size)
    {
        if (!Postpone(CompChangeReq.SetEmojiSize(id, size))) Find<TextView>(id)?.SetEmojiSize(size);
    }

    public void SetPercentSize(string? id, float value)
    {
        if (!Postpone(CompChangeReq.SetPercentSize(id, value))) Find<ImageView>(id)?.SetPercentSize(value);
    }

    /// <summary>
    /// Before loading, only the last call for an id counts: true followed by false leaves a single
    /// queued request, which hides the element.
    /// </summary>
    [ForScripts]
    public void SetIDActive(string? id, bool active)
    {
        if (Postpone(CompChangeReq.SetIDActive(id, active))) return;
        if (active) GetElement(id)?.Show();
        else GetElement(id)?.Hide();
    }

    /// <summary>Shows the red dot for [1] or [1, count]; any other first value hides it.</summary>
    [ForScripts]
    public void SetPoint(string? id, int[]? itemProps)
    {
        if (Postpone(CompChangeReq.SetPoint(id, itemProps))) return;
        // The count is read only from an array of exactly two values: [1, 5] gives 5, while [1]
        // and [1, 5, 9] give 0. Null or an empty array hides the dot.
        if (itemProps is [1, ..]) GetElement(id)?.ShowPoint(itemProps is [_, var count] ? count : 0);
        else GetElement(id)?.HidePoint();
    }

    /// <summary>Resizes an image to its sprite. Not queued while the panel is loading.</summary>
    [ForScripts]
    public void SetNativeSize(string? id) => Find<ImageView>(id)?.SetNativeSize();

    /// <param name="colorArray">Corner colours: top left, top right, bottom left, bottom right.</param>
    public void SetGradientColor(string? id, string[]? colorArray)
    {
        // Checked before Postpone, so null or an array with fewer than four colours is never
        // queued and cannot replace a valid request. Colours after the fourth are ignored.
        if (colorArray is not [var topLeft, var topRight, var bottomLeft, var bottomRight, ..]) return;
        if (Postpone(CompChangeReq.SetGradientColor(id, colorArray))) return;
        Find<TextView>(id)?.SetGradient(topLeft, topRight, bottomLeft, bottomRight);
    }

    /// <param name="colorArray">Top, middle and bottom colours.</param>
    public void SetLerpFrontColor(string? id, Color[]? colorArray)
    {
        // Queued before the length check, so while loading even a short array takes the place of
        // an earlier request.
        if (Postpone(CompChangeReq.SetLerpFrontColor(id, colorArray))) return;
        if (colorArray is [var top, var main, var down, ..]) Find<ImageView>(id)?.SetLerpFrontColor(top, main, down);
    }

    /// <param name="size">Width and height; 0 keeps the current value.</param>
    public void SetSize(string? id, float[]? size)
    {
        if (Postpone(CompChangeReq.SetSize(id, size))) return;
        if (size is not [var width, var height, ..] || GetElement(id) is not { } element) return;
        // Read when the change takes effect, so a queued 0 keeps the size the element has after
        // loading. With a current size of 200 by 80, [0, 50] gives 200 by 50.
        var current = element.GetSize();
        element.SetSize(new Vector2(width == 0 ? current.X : width, height == 0 ? current.Y : height));
    }

    /// <param name="pos">X and Y; 16777215 keeps the current value.</param>
    public void SetPos(string? id, float[]? pos)
    {
        if (Postpone(CompChangeReq.SetPos(id, pos))) return;
        if (pos is not [var x, var y, ..] || GetElement(id) is not { } element) return;
        var current = element.GetPosition(false);
        // The exact comparison works because float holds whole numbers up to 2^24 exactly, and the
        // sentinel is one less. From (120, 75), [16777215, 40] moves the element to (120, 40).
        element.SetPosition(
            x == KeepCoordinate ? current.X : x, y == KeepCoordinate ? current.Y : y, adaptResolution: false, directly: false);
    }

    /// <summary>Queues a change until the panel loads, replacing any earlier change of the same type and element.</summary>
    public void AddCacheChange(CompChangeReq ccr) => pendingChanges.Add(ccr);

    public void ApplyCacheReq()
    {
        // Take empties the queue before the first change is applied, so a change queued meanwhile
        // is kept for a later call. Changes run in order of first occurrence: text, colour, then a
        // new text for the same element replays as new text, colour. Guard lets the others run if
        // one throws.
        foreach (var change in pendingChanges.Take()) App.Current.Guard(() => change.Apply(this));
    }

    /// <summary>
    /// Returns true if the change was queued, in which case the caller must stop. The request is
    /// built before this check, so one is created on a loaded panel too.
    /// </summary>
    bool Postpone(in CompChangeReq change)
    {
        if (IsLoaded) return false;
        AddCacheChange(change);
        return true;
    }

    /// <summary>
    /// A null element, from a missing id or a wrong type, makes both calls do nothing.
    /// </summary>
    static void ShowImage(UIComponent? element, string? imgPath)
    {
        element?.Show();
        element?.SetImage(imgPath);
    }

    static void ShowImage(UIComponent? element, int imgID)
    {
        element?.Show();
        element?.SetImage(imgID);
    }
}
