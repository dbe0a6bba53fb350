namespace Vorn.UI;

/// <summary>What an entry says of the elements of its cell, whether it has one now or not.</summary>
sealed class CellContent(CellUsers user)
{
    // In the order in which they were first mentioned.
    DListDataContentVO[] records = [];

    public void DealContentUpdateRequest(in DDataUpdateReq changeReq)
    {
        if (CellRule.Find(changeReq.opertateType, user) is not { } rule || changeReq.compID is not { } id) return;
        GetDataVOByID(id).Take(rule, rule.Take(changeReq));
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
        var made = new DListDataContentVO(id);
        records = [.. records, made];
        return made;
    }
}
