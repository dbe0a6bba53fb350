using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.UI.MainIconManager;

namespace Vorn.UI;

/// <summary>
/// One screen area of the icon bar. Its icons fill its slots without gaps, in the order of their position ids. While the bar
/// is folded, the locked icons among them fill the slots in the same way.
/// </summary>
sealed class IconArea
{
    readonly List<MainPosECont> slots = [];
    readonly List<MainIconInfo> icons = [];

    public IconArea(MainIconType type)
    {
        AnchorType = type switch
        {
            MainIconType.topLeft => 0,
            MainIconType.topRight => 2,
            MainIconType.midRight => 5,
            _ => 6,
        };
        // A gap in the table's ids ends the area.
        for (var i = 0u; i < MainIconTable.GetPosTypeCount((uint)type); i++)
        {
            if (MainIconTable.GetMainPosECont(((uint)type * MainIconTable.AreaStep) + i) is not { } row) break;
            slots.Add(row);
        }
    }

    /// <summary>A point of a 3 x 3 grid over the screen, numbered row by row from the upper left.</summary>
    public uint AnchorType { get; }

    /// <summary>The same point in fractions of the screen, from the lower left.</summary>
    public Vector2 Anchor => new Vector2(AnchorType % 3, 2 - (AnchorType / 3)) / 2;

    /// <summary>Where a new icon appears.</summary>
    public Vector2 StartPosition => slots.Count > 0 ? HidePosition(slots[0]) : Vector2.Zero;

    /// <summary>False if all slots are taken by icons that come before this position id.</summary>
    public bool HasRoomFor(uint posId) => SlotFor(posId) < slots.Count;

    /// <summary>Returns the icon that was pushed out of the last slot, if any.</summary>
    public MainIconInfo? InsertInfoToArray(MainIconInfo icon, bool isUnfolded)
    {
        var slot = SlotFor(icon.IconEcont!.posId);
        icons.Insert(slot, icon);
        var dropped = icons.ElementAtOrDefault(slots.Count);
        if (dropped != null) icons.Remove(dropped);
        LayOutFrom(slot, isUnfolded);
        return dropped;
    }

    public void RemoveInfoFromArray(MainIconInfo icon, bool isUnfolded)
    {
        var slot = icons.IndexOf(icon);
        icons.RemoveAt(slot);
        LayOutFrom(slot, isUnfolded);
    }

    static Vector2 HidePosition(MainPosECont row) => new(row.hidePosX, row.hidePosY);

    int SlotFor(uint posId) => icons.Count(icon => icon.IconEcont!.posId < posId);

    void LayOutFrom(int firstSlot, bool isUnfolded)
    {
        var lockedCount = 0;
        for (var i = 0; i < icons.Count; i++)
        {
            var locked = icons[i].IsLocked ? slots[lockedCount++] : null;
            var foldPosition = locked == null ? HidePosition(slots[i]) : new Vector2(locked.showPosX, locked.showPosY);
            if (i >= firstSlot) icons[i].MoveToSlot(slots[i], foldPosition, isUnfolded);
        }
    }
}
