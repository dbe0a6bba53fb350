using System.Numerics;

namespace Vorn.UI;

/// <summary>A queue's cell types, as stored in a panel description.</summary>
public sealed class DynamicQueueCompData
{
    public bool isInited;

    /// <summary>1: from top to bottom; 0: from left to right.</summary>
    public int isVertical;

    /// <summary>The panel name of each cell type.</summary>
    public string[] childIds = [];

    /// <summary>The size of each cell type.</summary>
    public Vector2[] childSizes = [];

    public DynamicQueueCompData DeepClone() => (DynamicQueueCompData)MemberwiseClone();
}
