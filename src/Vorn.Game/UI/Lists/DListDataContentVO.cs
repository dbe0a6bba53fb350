namespace Vorn.UI;

/// <summary>
/// What an entry of a list or queue says of one element of its cell. It keeps no more than what was said: there may be a hundred
/// thousand entries.
/// </summary>
public sealed class DListDataContentVO(string id)
{
    // In the order in which a cell shows them.
    Value[] values = [];

    public string compID => id;

    internal void Take(CellRule rule, object? now)
    {
        var place = 0;
        while (place < values.Length && values[place].Rule.Order < rule.Order) place++;
        var isKnown = place < values.Length && values[place].Rule.Code == rule.Code;
        if (isKnown ? !rule.IsNews(values[place].Now, now) : now == null) return;
        if (!isKnown) values = [.. values.AsSpan(..place), default, .. values.AsSpan(place..)];
        values[place] = new Value(rule, now, IsShown: false);
    }

    /// <param name="all">Also what a cell has shown already: this one hasn't.</param>
    internal void Show(UICompInstance panel, bool all)
    {
        for (var i = 0; i < values.Length; i++)
        {
            var value = values[i];
            if (value.IsShown && !all) continue;
            values[i] = value with { IsShown = true };
            value.Rule.Show(panel, id, value.Now);
        }
    }

    /// <summary>
    /// A press or another state may have changed what an item cell or a button looks like. One that was never selected isn't.
    /// </summary>
    internal void ShowSelection(UICompInstance panel)
    {
        if (Find(CellRule.ItemIcon) is int[] { Length: > 0 } icon) panel.SetItemICon(id, icon);
        panel.SetItemIConSelected(id, Find(CellRule.ItemIconSelected) as int? ?? 0);
        if (Find(CellRule.ButtonProp) is float[] { Length: > 0 } style) panel.SetButtonProp(id, style);
    }

    object? Find(int code)
    {
        foreach (var value in values)
        {
            if (value.Rule.Code == code) return value.Now;
        }
        return null;
    }

    readonly record struct Value(CellRule Rule, object? Now, bool IsShown);
}
