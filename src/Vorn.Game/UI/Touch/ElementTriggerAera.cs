using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The bounds of a button within its cell's panel, valid until the button or one of its parents moves.</summary>
public sealed class ElementTriggerAera // sic
{
    ButtonView? buttonView;

    public string id { get; private set; } = "";

    /// <summary>Lower left corner (x, y) and upper right corner (z, w), relative to the panel's position.</summary>
    public Vector4 relateOffset { get; private set; }

    public void Init(ButtonView bv)
    {
        buttonView = bv;
        id = bv.CustomID;
        var (size, scale) = (bv.GetSize(), bv.GetScale(false));
        var position = bv.Transform.Position.Xy() - (bv.UiPanel?.GetGOPos() ?? Vector2.Zero);
        // A negative scale mirrors the button around its pivot.
        var side = new Vector2(scale.X < 0 ? -1 : 1, scale.Y < 0 ? -1 : 1);
        var center = position + (size * (new Vector2(0.5f) - bv.GetPivot()) * side);
        var (min, max) = (center - (size / 2), center + (size / 2));
        relateOffset = new Vector4(min, max.X, max.Y);
    }

    public bool CheckPoint(Vector2 relatePoint) =>
        buttonView is { IsActuallyShowing: true }
        && relatePoint.X >= relateOffset.X && relatePoint.X <= relateOffset.Z
        && relatePoint.Y >= relateOffset.Y && relatePoint.Y <= relateOffset.W;

    public void PressDown() => buttonView?.OnPressDown();

    public void ReleaseUp() => buttonView?.OnReleaseUp();

    internal void Cancel() => buttonView?.OnCancel();

    public void Destroy() => buttonView = null;
}
