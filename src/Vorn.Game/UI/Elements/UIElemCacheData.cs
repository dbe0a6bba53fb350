using System.Numerics;

namespace Vorn.UI;

/// <summary>An element at rest: where it comes back to after it was hidden or moved.</summary>
public sealed class UIElemCacheData
{
    public bool isShowing { get; set; }

    /// <summary>Without the panel's own way.</summary>
    public Vector3 position { get; set; }

    public Vector2 sizeDelta { get; set; }

    /// <summary>Degrees, in the world.</summary>
    public Vector3 rotation { get; set; }

    /// <summary>Without the panel's own scale.</summary>
    public Vector3 localScale { get; set; }
}
