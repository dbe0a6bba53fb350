using Vorn.Core;

namespace Vorn.UI;

/// <summary>A list entry: the data that a cell displays while bound to it.</summary>
/// <param name="selectedCallback">Receives the entry's index and the tapped button's id (null if no button was hit).</param>
public sealed class DListDataContent(BaseDelegate<int, string?>? selectedCallback)
{
    internal CellContent Content { get; } = new(CellUsers.Lists);

    public void DealContentUpdateRequest(DDataUpdateReq[] changeReqArray)
    {
        foreach (ref readonly var request in changeReqArray.AsSpan()) Content.DealContentUpdateRequest(request);
    }

    public void Selected(int index, string? selectedElement) =>
        selectedCallback?.Invoke(index, selectedElement);
}
