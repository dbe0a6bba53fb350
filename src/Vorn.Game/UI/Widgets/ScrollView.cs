using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Moves one element that hangs in it, as scripts tell it to while they follow a finger.</summary>
public sealed class ScrollView : UIComponent
{
    UIComponent? childElem;
    Vector2 beginMovePos, childInitedPos, childCanMoveMin, childCanMoveMax;

    [ForScripts]
    public void SetChild(UIComponent? childElem)
    {
        this.childElem = childElem;
        if (childElem == null) return;
        var place = childElem.GetPosition(false);
        // It stays where it is seen.
        if (!childElem.UseAnchorPosition) place -= GetPosition(false);
        childElem.SetParent(this);
        childInitedPos = place.Xy();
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
    public void ResetChildPos() => Place(childInitedPos);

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

    /// <summary>Nothing slides on.</summary>
    [ForScripts]
    public void EndMoveContent(Vector2 delta) { }

    [ForScripts]
    public void SetPercentSize(float percent) { }

    void Move(Vector2 way)
    {
        if (childElem == null) return;
        var place = childElem.GetPosition(false).Xy() + way;
        // In this order: a child that hasn't room to move stays at the upper bound.
        Place(Vector2.Min(Vector2.Max(place, childCanMoveMin), childCanMoveMax));
    }

    void Place(Vector2 place) => childElem?.SetPosition(new Vector3(place, 0), adaptRelolution: false, directly: false);

    /// <summary>
    /// Upwards and downwards, a child that is higher goes on covering the view. To the sides, one that is narrower stays inside.
    /// </summary>
    void UpdateBounds()
    {
        if (childElem == null) return;
        var (half, size) = (GetSize() / 2, childElem.GetSize());
        var (before, behind) = (childElem.GetPivot() * size, (Vector2.One - childElem.GetPivot()) * size);
        childCanMoveMin = new Vector2(size.X - half.X - before.X, half.Y - size.Y + before.Y);
        childCanMoveMax = new Vector2(half.X - size.X + behind.X, size.Y - half.Y - behind.Y);
    }
}
