using System.Numerics;

namespace Vorn.UI;

/// <summary>The kinds of entries of a queue, in a panel's description.</summary>
public sealed class DynamicQueueCompData
{
    public bool isInited;

    /// <summary>1: from top to bottom; 0: from left to right.</summary>
    public int isVertical;

    /// <summary>For each kind, the panel of its cells.</summary>
    public string[] childIds = [];

    /// <summary>For each kind, the size of its cells.</summary>
    public Vector2[] childSizes = [];

    public DynamicQueueCompData DeepClone() => (DynamicQueueCompData)MemberwiseClone();
}
