using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>How a list is moved. Steps are pixels towards its end.</summary>
public sealed partial class DynamicListContainer
{
    /// <summary>What is left of the speed after a frame without a finger.</summary>
    const double Damp = 0.8;

    /// <summary>Pixels a frame, squared. Slower than that, it stands.</summary>
    const double Still = 0.1;

    readonly Drag drag = new();
    double scrolled, releaseSpeed, distanceToBottom;
    bool isLoop, goesRound, distanceToBottomEnable;
    BaseDelegate<float>? distanceToBottomCB;

    double End => DataCount == 0 ? 0 : Math.Max(0, layout.ScrolledTo(DataCount - 1));

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        UpdateRect();
        if (releaseSpeed != 0)
        {
            releaseSpeed = UpdateAllPos(releaseSpeed * Damp);
            if (releaseSpeed * releaseSpeed < Still) releaseSpeed = 0;
        }
        // It was filled anew with fewer entries.
        if (!goesRound && DataCount > 0 && scrolled > End) UpdateAllPos(End - scrolled);
    }

    /// <param name="delta">Where the finger is.</param>
    public void StartMoveContent(Vector2 delta) => drag.Start(delta);

    /// <inheritdoc cref="StartMoveContent"/>
    public void MoveContent(Vector2 delta) => UpdateAllPos(drag.Follow(delta, layout.IsSideways));

    /// <summary>The list goes on at the speed of the last step.</summary>
    /// <inheritdoc cref="StartMoveContent"/>
    public void EndMoveContent(Vector2 delta)
    {
        if (!drag.IsOn) return;
        releaseSpeed = UpdateAllPos(drag.Follow(delta, layout.IsSideways));
        drag.End();
    }

    /// <summary>Has the last entry followed by the first one. Only for a list that scrolls downwards.</summary>
    public void SetLoop(bool value)
    {
        isLoop = value;
        CheckLoop();
    }

    /// <summary>Back to where it began.</summary>
    public void ResetPosAsNew() => UpdateAllPos(-scrolled);

    public void SetPosToButtom() => SetPosToIndex(DataCount - 1); // sic

    /// <summary>Has an entry stand where the last one ends up.</summary>
    public void SetPosToIndex(int index1) => UpdateAllPos(layout.ScrolledTo(index1) - scrolled);

    /// <summary>Moves as little as it takes to show the whole of an entry.</summary>
    public void MoveElementInside(int index) => UpdateAllPos(layout.StepTo(layout.PlaceOf(index) - scrolled));

    /// <param name="cbDistance">Pixels before the end at which it is called, once on each way there.</param>
    /// <param name="cbFunc">Gets how many pixels are left.</param>
    public void RegistDistanceToBottomCB(float cbDistance, BaseDelegate<float>? cbFunc) =>
        (distanceToBottom, distanceToBottomCB, distanceToBottomEnable) = (cbDistance, cbFunc, true);

    /// <summary>Pixels; below 0 when the list is shorter than its view.</summary>
    public float GetCurrentDistanceToBottom() => (float)(layout.ScrolledTo(DataCount - 1) - scrolled);

    /// <summary>The entry that a cell at this slot shows.</summary>
    internal int IndexAt(int slot) => goesRound ? (slot % DataCount + DataCount) % DataCount : slot;

    /// <summary>Where a cell is wanted that lies at this slot: there, or whole rings away if there are entries.</summary>
    internal int FindSlot(int slot)
    {
        var wanted = slot - (layout.RingsBeyond(layout.PlaceOf(slot) - scrolled) * layout.CellCount);
        return goesRound || (wanted >= 0 && wanted < DataCount) ? wanted : slot;
    }

    /// <summary>Moves everything, but not beyond the ends, and answers by how much.</summary>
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
        if (goesRound) return step;
        return step > 0 ? Math.Min(step, Math.Max(0, End - scrolled)) : Math.Max(step, -scrolled);
    }

    void CheckBottomCallback(double step)
    {
        if (step < 0) distanceToBottomEnable = true;
        if (step < 0 || !distanceToBottomEnable || distanceToBottomCB == null) return;
        var left = GetCurrentDistanceToBottom();
        if (left > distanceToBottom || layout.ScrolledTo(DataCount - 1) < distanceToBottom) return;
        distanceToBottomEnable = false;
        distanceToBottomCB(left);
    }

    /// <summary>With fewer entries than cells, one would be seen twice; such a list has ends.</summary>
    void CheckLoop()
    {
        var wentRound = goesRound;
        goesRound = isLoop && layout is { IsSideways: false, IsMiddle: false, CellCount: > 0 } && DataCount >= layout.CellCount;
        if (!goesRound && !wentRound) return;
        if (!goesRound)
        {
            scrolled = 0;
            for (var i = 0; i < artElementArray.Length; i++) artElementArray[i].Slot = i;
        }
        UpdateCells();
    }
}
