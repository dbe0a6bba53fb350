using Vorn.Core;

namespace Vorn.UI;

/// <summary>An entry of a list: what its cell shows while it has one.</summary>
/// <param name="selectedCallback">Gets the entry's index and the id of the button that was tapped in it, or none.</param>
public sealed class DListDataContent(BaseDelegate<int, string?>? selectedCallback)
{
    internal CellContent Content { get; } = new(CellUsers.Lists);

    public void DealContentUpdateRequest(DDataUpdateReq[] changeReqArray)
    {
        foreach (ref readonly var request in changeReqArray.AsSpan()) Content.DealContentUpdateRequest(request);
    }

    public void Selected(int index, string? selectedElemnet) => // sic
        selectedCallback?.Invoke(index, selectedElemnet);
}
