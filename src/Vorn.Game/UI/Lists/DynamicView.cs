using System.Numerics;

namespace Vorn.UI;

/// <summary>
/// Container lifetime and mouse wheel scrolling for <see cref="DynamicListView"/> and <see cref="DynamicQueueView"/>.
/// Public only because the subclasses are; no script or stored file uses this name.
/// </summary>
public abstract class DynamicView : UIComponent
{
    private protected DynamicView() { }

    private protected abstract bool HasContainer { get; }

    /// <summary>Valid only while <see cref="HasContainer"/> is true.</summary>
    private protected abstract bool IsHorizontal { get; }

    /// <summary>Begins a drag.</summary>
    /// <param name="delta">The pointer's screen position, despite the name.</param>
    public abstract void StartMoveContent(Vector2 delta);

    /// <summary>Ends a drag. The content coasts at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public abstract void EndMoveContent(Vector2 delta);

    public override void Recycle()
    {
        base.Recycle();
        ReleaseContainer();
    }

    public override void Destroy()
    {
        base.Destroy();
        ReleaseContainer();
    }

    internal override void OnWheel(float notches)
    {
        if (!HasContainer || App.Input.MouseHeld) return;
        var mouse = App.Input.MousePosition;
        StartMoveContent(mouse);
        EndMoveContent(mouse + Drag.FromWheel(notches, IsHorizontal));
    }

    /// <summary>Recycles the cells' panels and drops the container.</summary>
    private protected abstract void ReleaseContainer();
}
