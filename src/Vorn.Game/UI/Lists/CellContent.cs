namespace Vorn.UI;

/// <summary>An entry's values for the elements of its cell. They are kept even while the entry has no cell.</summary>
sealed class CellContent(CellUsers user)
{
    // One record per element, in order of first use.
    DListDataContentVO[] records = [];

    public void DealContentUpdateRequest(in DDataUpdateReq changeReq)
    {
        if (CellRule.Find(changeReq.opertateType, user) is not { } rule || changeReq.compID is not { } id) return;
        GetDataVOByID(id).Set(rule, rule.GetValue(changeReq));
    }

    /// <summary>Applies all values to a cell that has shown another entry.</summary>
    /// <param name="previous">Elements for which only the other entry has set a value return to their description.</param>
    public void Replace(CellContent? previous, UICompInstance panel)
    {
        foreach (var record in previous == null || previous == this ? [] : previous.records)
        {
            if (Find(record.compID)?.Covers(record) != true) panel.GetElement(record.compID)?.ResetInPlace();
        }
        Show(panel, all: true);
    }

    /// <inheritdoc cref="DListDataContentVO.Show"/>
    public void Show(UICompInstance panel, bool all)
    {
        foreach (var record in records)
        {
            record.Show(panel, all);
            if (all && user == CellUsers.Lists) record.ShowSelection(panel);
        }
    }

    DListDataContentVO? Find(string id)
    {
        foreach (var record in records)
        {
            if (record.compID == id) return record;
        }
        return null;
    }

    DListDataContentVO GetDataVOByID(string id)
    {
        if (Find(id) is { } known) return known;
        var created = new DListDataContentVO(id);
        records = [.. records, created];
        return created;
    }
}
