using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Scrolls one child element. Scripts drive it by passing in the drag positions.</summary>
public sealed class ScrollView : UIComponent
{
    UIComponent? childElem;
    Vector2 beginMovePos, childInitedPos, childCanMoveMin, childCanMoveMax;

    [ForScripts]
    public void SetChild(UIComponent? childElem)
    {
        this.childElem = childElem;
        if (childElem == null) return;
        var position = childElem.GetPosition(false);
        // Convert to a local position, so that the child does not move on screen.
        if (!childElem.UseAnchorPosition) position -= GetPosition(false);
        childElem.SetParent(this);
        childInitedPos = position.Xy();
        UpdateBounds();
        ResetChildPos();
    }

    /// <param name="size">In pixels.</param>
    [ForScripts]
    public void SetChildSize(Vector2 size)
    {
        childElem?.SetSize(size);
        UpdateBounds();
    }

    [ForScripts]
    public void ResetChildPos() => SetChildPosition(childInitedPos);

    [ForScripts]
    public void StartMoveContent(Vector2 pos) => beginMovePos = pos;

    [ForScripts]
    public void MoveContentX(float x)
    {
        Move(new Vector2(x - beginMovePos.X, 0));
        beginMovePos.X = x;
    }

    [ForScripts]
    public void MoveContentY(float y)
    {
        Move(new Vector2(0, y - beginMovePos.Y));
        beginMovePos.Y = y;
    }

    /// <summary>Does nothing: there is no inertia.</summary>
    [ForScripts]
    public void EndMoveContent(Vector2 delta) { }

    [ForScripts]
    public void SetPercentSize(float percent) { }

    void Move(Vector2 delta)
    {
        if (childElem == null) return;
        var position = childElem.GetPosition(false).Xy() + delta;
        // Min is applied last: if the bounds are inverted because the child cannot move, the upper bound wins.
        SetChildPosition(Vector2.Min(Vector2.Max(position, childCanMoveMin), childCanMoveMax));
    }

    void SetChildPosition(Vector2 position) =>
        childElem?.SetPosition(new Vector3(position, 0), adaptResolution: false, directly: false);

    /// <summary>
    /// Vertically, a taller child keeps covering the view. Horizontally, a narrower child stays inside the view.
    /// </summary>
    void UpdateBounds()
    {
        if (childElem == null) return;
        var (half, size) = (GetSize() / 2, childElem.GetSize());
        var (toMin, toMax) = (childElem.GetPivot() * size, (Vector2.One - childElem.GetPivot()) * size);
        childCanMoveMin = new Vector2(size.X - half.X - toMin.X, half.Y - size.Y + toMin.Y);
        childCanMoveMax = new Vector2(half.X - size.X + toMax.X, size.Y - half.Y - toMax.Y);
    }
}
