using Vorn.Core;

namespace Vorn.UI;

/// <summary>A queue entry: the data that a cell displays while bound to it.</summary>
/// <param name="clickCallback">Receives the entry's index and the tapped button's id (null if no button was hit).</param>
public sealed class DQueueDataContent(int typeIndex, BaseDelegate<int, string?>? clickCallback)
{
    public int Index { get; set; }

    /// <summary>The index of the entry's cell type.</summary>
    public int TypeIndex { get; set; } = typeIndex;

    /// <summary>The bound cell; null while the entry is out of view.</summary>
    public DQueueArtContent? artContent { get; set; }

    internal CellContent Content { get; } = new(CellUsers.Queues);

    public void Selected(int id, string? compID) => clickCallback?.Invoke(id, compID);
}
