using System.Numerics;

namespace Vorn.UI;

/// <summary>Position, scale and alpha of a whole panel.</summary>
public sealed class UIPanelData
{
    public Vector3 position { get; set; }

    public Vector3 scale { get; set; } = Vector3.One;

    public float alpha { get; set; } = 1;
}
