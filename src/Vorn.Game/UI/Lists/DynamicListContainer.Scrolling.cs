using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Scrolling. Steps are in pixels, positive toward the end of the list.</summary>
public sealed partial class DynamicListContainer
{
    /// <summary>The fraction of the speed kept each frame after release.</summary>
    const double Damp = 0.8;

    /// <summary>Inertia stops below this squared speed (speed in pixels per frame).</summary>
    const double MinSpeedSquared = 0.1;

    readonly Drag drag = new();
    double scrolled, releaseSpeed, distanceToBottom;
    bool isLoop, isLooping, distanceToBottomEnable;
    BaseDelegate<float>? distanceToBottomCB;

    double MaxScroll => DataCount == 0 ? 0 : Math.Max(0, layout.ScrollOffsetFor(DataCount - 1));

    /// <summary>Called every frame.</summary>
    public void Update()
    {
        UpdateRect();
        if (releaseSpeed != 0)
        {
            releaseSpeed = UpdateAllPos(releaseSpeed * Damp);
            if (releaseSpeed * releaseSpeed < MinSpeedSquared) releaseSpeed = 0;
        }
        // The list was refilled with fewer entries.
        if (!isLooping && DataCount > 0 && scrolled > MaxScroll) UpdateAllPos(MaxScroll - scrolled);
    }

    /// <param name="delta">The pointer position, not an offset.</param>
    public void StartMoveContent(Vector2 delta) => drag.Start(delta);

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 delta) => UpdateAllPos(drag.Follow(delta, layout.IsSideways));

    /// <summary>The list keeps scrolling by inertia, starting at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 delta)
    {
        if (!drag.IsActive) return;
        releaseSpeed = UpdateAllPos(drag.Follow(delta, layout.IsSideways));
        drag.End();
    }

    /// <summary>Makes the list wrap around from the last entry to the first. Vertical lists only.</summary>
    public void SetLoop(bool value)
    {
        isLoop = value;
        CheckLoop();
    }

    /// <summary>Scrolls back to the start.</summary>
    public void ResetPosAsNew() => UpdateAllPos(-scrolled);

    public void SetPosToButtom() => SetPosToIndex(DataCount - 1); // sic

    /// <summary>Scrolls so that the entry is aligned with the end of the viewport.</summary>
    public void SetPosToIndex(int index1) => UpdateAllPos(layout.ScrollOffsetFor(index1) - scrolled);

    /// <summary>Scrolls the minimum distance that makes the entry fully visible.</summary>
    public void MoveElementInside(int index) => UpdateAllPos(layout.StepTo(layout.OffsetOf(index) - scrolled));

    /// <param name="cbDistance">Distance from the end, in pixels, at which the callback fires, once per approach.</param>
    /// <param name="cbFunc">Receives the remaining distance in pixels.</param>
    public void RegistDistanceToBottomCB(float cbDistance, BaseDelegate<float>? cbFunc) =>
        (distanceToBottom, distanceToBottomCB, distanceToBottomEnable) = (cbDistance, cbFunc, true);

    /// <summary>In pixels; negative if the content is shorter than the viewport.</summary>
    public float GetCurrentDistanceToBottom() => (float)(layout.ScrollOffsetFor(DataCount - 1) - scrolled);

    /// <summary>Returns the index of the entry displayed at a slot.</summary>
    internal int IndexAt(int slot) => isLooping ? (slot % DataCount + DataCount) % DataCount : slot;

    /// <summary>Returns a cell's new slot: moved by whole rings if it is out of range and that slot has an entry.</summary>
    internal int FindSlot(int slot)
    {
        var target = slot - (layout.RingsBeyond(layout.OffsetOf(slot) - scrolled) * layout.CellCount);
        return isLooping || (target >= 0 && target < DataCount) ? target : slot;
    }

    /// <summary>Scrolls by the step, clamped to the ends, and returns the distance actually scrolled.</summary>
    double UpdateAllPos(double step)
    {
        step = GetBoundClampEdge(step);
        if (step == 0) return 0;
        scrolled += step;
        UpdateCells();
        CheckBottomCallback(step);
        return step;
    }

    double GetBoundClampEdge(double step)
    {
        if (layout.IsMiddle || DataCount == 0) return 0;
        if (isLooping) return step;
        return step > 0 ? Math.Min(step, Math.Max(0, MaxScroll - scrolled)) : Math.Max(step, -scrolled);
    }

    void CheckBottomCallback(double step)
    {
        if (step < 0) distanceToBottomEnable = true;
        if (step < 0 || !distanceToBottomEnable || distanceToBottomCB == null) return;
        var remaining = GetCurrentDistanceToBottom();
        if (remaining > distanceToBottom || layout.ScrollOffsetFor(DataCount - 1) < distanceToBottom) return;
        distanceToBottomEnable = false;
        distanceToBottomCB(remaining);
    }

    /// <summary>Looping is disabled with fewer entries than cells, because an entry would appear twice.</summary>
    void CheckLoop()
    {
        var wasLooping = isLooping;
        isLooping = isLoop && layout is { IsSideways: false, IsMiddle: false, CellCount: > 0 } && DataCount >= layout.CellCount;
        if (!isLooping && !wasLooping) return;
        if (!isLooping)
        {
            scrolled = 0;
            for (var i = 0; i < artElementArray.Length; i++) artElementArray[i].Slot = i;
        }
        UpdateCells();
    }
}
