/*
 * Tracks which functions have an icon and keeps the dictionary, the screen areas and the pool in
 * step. Add takes an icon from the pool or builds one, applies the stored settings and puts it
 * into its area, which may push another icon out. Removed and pushed-out icons both end in
 * Recycle, ready for the next Add.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.UI.MainIconManager;

namespace Vorn.UI;

/// <summary>The icons on the bar. A removed icon is pooled with its elements, because a panel cannot drop an element.</summary>
sealed class IconSet(
    IconTemplates templates, IconSettings settings, BaseDelegate<string, Vector2> onPress,
    BaseDelegate<string, Vector2> onRelease)
{
    readonly Dictionary<uint, MainIconInfo> infoDict = [];
    readonly Queue<MainIconInfo> infoPool = [];
    /// <summary>
    /// AreaOf uses posId / AreaStep as the index here, so the order has to match the values of
    /// MainIconType.
    /// </summary>
    readonly IconArea[] areas =
        [new(MainIconType.topLeft), new(MainIconType.topRight), new(MainIconType.midRight), new(MainIconType.midLeft)];

    public Dictionary<uint, MainIconInfo>.ValueCollection All => infoDict.Values;

    public MainIconInfo? Find(uint funcId) => infoDict.GetValueOrDefault(funcId);

    public bool IsAnyMoving()
    {
        foreach (var icon in All)
        {
            if (icon.PosUpdateLeftFrame > 0) return true;
        }
        return false;
    }

    /// <summary>Does nothing if the function has an icon already, has no row, or finds no slot.</summary>
    public void Add(uint funcId, bool isUnfolded)
    {
        if (infoDict.ContainsKey(funcId) || MainIconTable.GetMainIconECont(funcId) is not { } row) return;
        // Checking for room first means that the icon pushed out below is never the new one, and
        // that no icon is built in vain.
        if (AreaOf(row) is not { } area || !area.HasRoomFor(row.posId)) return;
        if (!infoPool.TryDequeue(out var icon)) icon = new MainIconInfo(new IconElements(templates, onPress, onRelease));
        icon.InstantiateInfo(row, area);
        settings.ApplyTo(icon);
        infoDict.Add(funcId, icon);
        // The area has already taken the dropped icon out of its own list, so it needs only
        // recycling.
        if (area.InsertInfoToArray(icon, isUnfolded) is { } dropped) Recycle(dropped);
    }

    public void Remove(uint funcId, bool isUnfolded)
    {
        if (Find(funcId) is not { } icon) return;
        // Add accepts only rows that have an area, so the lookup cannot give null for an icon in
        // the dictionary.
        AreaOf(icon.IconEcont!)!.RemoveInfoFromArray(icon, isUnfolded);
        Recycle(icon);
    }

    public void RemoveAll()
    {
        // The keys are copied because Remove changes the dictionary during the loop.
        foreach (var funcId in infoDict.Keys.ToArray()) Remove(funcId, isUnfolded: false);
    }

    public void SetUnfolded(bool isUnfolded)
    {
        foreach (var icon in All) icon.ToShow = isUnfolded;
    }

    IconArea? AreaOf(MainIconECont row)
    {
        var area = row.posId / MainIconTable.AreaStep;
        if (area >= (uint)MainIconType.length) CustomDebug.LogError($"Main icon {row.id}: posId {row.posId} is in no area.");
        return area < areas.Length ? areas[area] : null;
    }

    /// <summary>
    /// The icon must have left its area before this call, or the area would go on laying out a
    /// pooled icon.
    /// </summary>
    void Recycle(MainIconInfo icon)
    {
        infoDict.Remove(icon.FuncId);
        icon.RecycleInfo();
        infoPool.Enqueue(icon);
    }
}
