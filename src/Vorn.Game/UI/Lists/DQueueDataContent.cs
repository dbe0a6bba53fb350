using Vorn.Core;

namespace Vorn.UI;

/// <summary>An entry of a queue: what its cell shows while it has one.</summary>
/// <param name="clickCallback">Gets the entry's index and the id of the button that was tapped in it, or none.</param>
public sealed class DQueueDataContent(int typeIndex, BaseDelegate<int, string?>? clickCallback)
{
    /// <summary>Its place in the queue.</summary>
    public int Index { get; set; }

    /// <summary>Which kind of cell it has.</summary>
    public int TypeIndex { get; set; } = typeIndex;

    /// <summary>None while it is out of view.</summary>
    public DQueueArtContent? artContent { get; set; }

    internal CellContent Content { get; } = new(CellUsers.Queues);

    public void Selected(int id, string? compID) => clickCallback?.Invoke(id, compID);
}
