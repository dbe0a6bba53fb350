using System.Numerics;

namespace Vorn.UI;

/// <summary>The rest state of an element, restored after it has been hidden or animated.</summary>
public sealed class UIElemCacheData
{
    public bool isShowing { get; set; }

    /// <summary>Excludes the panel's offset.</summary>
    public Vector3 position { get; set; }

    public Vector2 sizeDelta { get; set; }

    /// <summary>World-space Euler angles in degrees.</summary>
    public Vector3 rotation { get; set; }

    /// <summary>Excludes the panel's scale.</summary>
    public Vector3 localScale { get; set; }
}
