using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A list or queue entry's values for one element of its cell. Stores only the values that were set, because a list may have
/// a hundred thousand entries.
/// </summary>
public sealed class DListDataContentVO(string id)
{
    // Sorted by CellRule.Order, the order in which they are applied.
    Value[] values = [];

    public string compID => id;

    internal void Set(CellRule rule, object? newValue)
    {
        var index = 0;
        while (index < values.Length && values[index].Rule.Order < rule.Order) index++;
        var isKnown = index < values.Length && values[index].Rule.Code == rule.Code;
        if (isKnown ? !rule.ShouldApply(values[index].Data, newValue) : IsUnset(newValue)) return;
        if (!isKnown) values = [.. values.AsSpan(..index), default, .. values.AsSpan(index..)];
        values[index] = new Value(rule, newValue, IsShown: false);
    }

    /// <summary>Returns whether this record sets every value that the other record sets.</summary>
    internal bool Covers(DListDataContentVO other)
    {
        foreach (var value in other.values)
        {
            if (Find(value.Rule.Code) == null) return false;
        }
        return true;
    }

    /// <param name="all">Also reapplies values that were applied before, as needed for a newly bound cell.</param>
    internal void Show(UICompInstance panel, bool all)
    {
        for (var i = 0; i < values.Length; i++)
        {
            var value = values[i];
            if (value.IsShown && !all) continue;
            values[i] = value with { IsShown = true };
            value.Rule.Show(panel, id, value.Data);
        }
    }

    /// <summary>
    /// Restores the item icon, selection mark and button style, which a press or state change may have altered. The
    /// selection defaults to off.
    /// </summary>
    internal void ShowSelection(UICompInstance panel)
    {
        if (Find(CellRule.ItemIcon) is int[] { Length: > 0 } icon) panel.SetItemICon(id, icon);
        panel.SetItemIConSelected(id, Find(CellRule.ItemIconSelected) as int? ?? 0);
        if (Find(CellRule.ButtonProp) is float[] { Length: > 0 } style) panel.SetButtonProp(id, style);
    }

    /// <summary>Until an entry has set a colour, a scale or an angle, zeros stand for the element's own.</summary>
    static bool IsUnset(object? value) => value is null || value.Equals(default(Color)) || value.Equals(default(Vector3));

    object? Find(int code)
    {
        foreach (var value in values)
        {
            if (value.Rule.Code == code) return value.Data;
        }
        return null;
    }

    readonly record struct Value(CellRule Rule, object? Data, bool IsShown);
}
