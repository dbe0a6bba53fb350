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

    /// <inheritdoc cref="DListDataContentVO.Show"/>
    public void Show(UICompInstance panel, bool all)
    {
        foreach (var record in records)
        {
            record.Show(panel, all);
            if (all && user == CellUsers.Lists) record.ShowSelection(panel);
        }
    }

    DListDataContentVO GetDataVOByID(string id)
    {
        foreach (var record in records)
        {
            if (record.compID == id) return record;
        }
        var created = new DListDataContentVO(id);
        records = [.. records, created];
        return created;
    }
}
